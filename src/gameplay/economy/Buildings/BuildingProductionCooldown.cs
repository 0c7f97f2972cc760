namespace Orrery.Gameplay;

/// <summary>The remaining and the total seconds of the cooldown.</summary>
public struct BuildingProductionCooldown : IStructComponent
{
    public float value;
    public float time;
}
