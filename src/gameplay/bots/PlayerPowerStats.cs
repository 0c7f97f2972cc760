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

    /// <summary>Of those that walk, with their armour.</summary>
    public float health;

    /// <summary>How strong the army is: twice as many of the same are twice as strong.</summary>
    public readonly float army => MathF.Sqrt(damagePerSecond * health);
}
