namespace Orrery.Gameplay;

public struct MultiselectGroup : IStructComponent
{
    /// <summary>Units in the group.</summary>
    public int count;
    public Color color;
}

/// <summary>The automatic clean-up leaves the group alone.</summary>
public struct MultiselectGroupDestroyManual : IStructComponent;

public struct MultiselectGroupShared : IStructComponent
{
    /// <summary>Picks the colour of the next group.</summary>
    public int index;
}
