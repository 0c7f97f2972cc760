namespace Orrery.Gameplay;

/// <summary>Seconds left, and of how many.</summary>
public struct BuildingProductionCooldown : IStructComponent
{
    public float value;
    public float time;
}
