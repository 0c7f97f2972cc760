namespace Orrery.Gameplay;

/// <summary>The view that shows where a card would put the unit.</summary>
public struct UnitGhost : IComponentStatic
{
    public Tessform? source;
}
