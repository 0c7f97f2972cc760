namespace Orrery.Gameplay;

public struct UnitHealth : IStructComponent
{
    /// <summary>The unit's current health. In templates, its health at the start.</summary>
    public float value;
}

/// <summary>The current health during a tick, which damage and healing change.</summary>
public struct UnitHealthRuntime : IStructComponent
{
    public float value;
}

/// <summary>The health that a map trigger has given to a unit in the tick of its creation. In the next one, it replaces the unit's usual health.</summary>
public struct UnitHealthAtStart : IStructComponent
{
    public float value;
}

public struct UnitHealthMax : IStructComponent
{
    public float value;
}

public struct UnitHealthMaxRuntime : IStructComponent
{
    public float value;
}
