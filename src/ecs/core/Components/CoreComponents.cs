namespace Loam.ECS;

/// <summary>The entity exists for only one tick.</summary>
public struct IsEntityOneShot : IComponentOneShot;

/// <summary>The entity has lost its last component and is removed at the end of the tick.</summary>
public struct IsEntityEmptyOneShot : IComponentOneShot;

/// <summary>Registers the framework's own component types, before all others.</summary>
public static class CoreComponentsInitializer
{
    public static void InitTypeId()
    {
        WorldUtilities.InitComponentTypeId<IsEntityOneShot>(isTag: true, isOneShot: true);
        WorldUtilities.InitComponentTypeId<IsEntityEmptyOneShot>(isTag: true, isOneShot: true);
    }
}
