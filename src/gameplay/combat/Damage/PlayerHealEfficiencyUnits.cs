namespace Orrery.Gameplay;

/// <summary>On a player: factor on the healing of the player's units. 0 for no change.</summary>
public struct PlayerHealEfficiencyUnits : IStructComponent
{
    public float healMultiplier;
}
