namespace Orrery.Gameplay;

/// <summary>What the shots of a player's units can do, added up.</summary>
public struct PlayerPowerStats : IStructComponent
{
    /// <summary>Of those that walk.</summary>
    public float damageAttack;

    /// <summary>Of those that stand.</summary>
    public float damageDefense;

    /// <summary>What those that walk do in a second.</summary>
    public float damagePerSecond;
}
