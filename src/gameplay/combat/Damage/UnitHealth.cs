namespace Orrery.Gameplay;

public struct UnitHealth : IStructComponent
{
    /// <summary>Health at the start; afterwards the health that is left.</summary>
    public float value;
}

/// <summary>Falls with damage and rises with healing.</summary>
public struct UnitHealthRuntime : IStructComponent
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
