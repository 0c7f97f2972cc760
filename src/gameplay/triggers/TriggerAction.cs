namespace Orrery.Gameplay;

/// <summary>The remaining actions of a trigger, which continue after a delay.</summary>
public struct TriggerAction : IStructComponent
{
    public Entity trigger;
    public Entity player;
    public int dependencyId;

    /// <summary>Index of the next action.</summary>
    public int actionIndex;

    /// <summary>Seconds left.</summary>
    public float delay;
}
