namespace Orrery.Gameplay;

public struct MultiselectGroup : IStructComponent
{
    /// <summary>Number of units in the group.</summary>
    public int count;
    public Color color;
}

/// <summary>The group isn't removed automatically.</summary>
public struct MultiselectGroupDestroyManual : IStructComponent;

public struct MultiselectGroupShared : IStructComponent
{
    /// <summary>Index of the next group's colour.</summary>
    public int index;
}
