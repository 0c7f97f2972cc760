namespace Orrery.Gameplay;

/// <summary>On a player: factor on the healing of the own units. 0 changes nothing.</summary>
public struct PlayerHealEfficiencyUnits : IStructComponent
{
    public float healMultiplier;
}
