namespace Orrery.Gameplay;

/// <summary>On a player: factor on the healing of the player's buildings. 0 for no change.</summary>
public struct PlayerHealEfficiencyBuildings : IStructComponent
{
    public float healMultiplier;
}
