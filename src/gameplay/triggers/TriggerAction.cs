namespace Orrery.Gameplay;

/// <summary>The rest of a trigger's actions, which waits.</summary>
public struct TriggerAction : IStructComponent
{
    public Entity trigger;
    public Entity player;
    public int dependencyId;

    /// <summary>Where the actions go on.</summary>
    public int actionIndex;

    /// <summary>Seconds left.</summary>
    public float delay;
}
