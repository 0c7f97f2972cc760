namespace Orrery.Gameplay;

/// <inheritdoc cref="PlayerHealEfficiencyUnits"/>
public struct PlayerHealEfficiencyBuildings : IStructComponent
{
    public float healMultiplier;
}
