namespace Loam.ECS;

/// <summary>The entity was created to live for one tick.</summary>
public struct IsEntityOneShot : IComponentOneShot;

/// <summary>The entity lost its last component and goes at the end of the tick.</summary>
public struct IsEntityEmptyOneShot : IComponentOneShot;

/// <summary>Registers the component types of the framework's heart, ahead of all others.</summary>
public static class CoreComponentsInitializer
{
    public static void InitTypeId()
    {
        WorldUtilities.InitComponentTypeId<IsEntityOneShot>(isTag: true, isOneShot: true);
        WorldUtilities.InitComponentTypeId<IsEntityEmptyOneShot>(isTag: true, isOneShot: true);
    }
}
