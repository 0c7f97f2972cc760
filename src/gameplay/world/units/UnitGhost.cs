namespace Orrery.Gameplay;

/// <summary>The view that shows where a unit would be placed while its card is dragged.</summary>
public struct UnitGhost : IComponentStatic
{
    public Tessform? source;
}
