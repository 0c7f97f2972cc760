namespace Orrery.Gameplay;

/// <summary>The unit teleports to the target that its player has chosen.</summary>
public struct UnitTeleportSkill : IStructComponent
{
    /// <summary>Minimum time between two teleports, in seconds.</summary>
    public float cooldown;

    /// <summary>World units.</summary>
    public float range;

    /// <summary>Factor on the damage of the attack at arrival; 0 for no attack.</summary>
    public float firstAttackMultiplier;
}

/// <summary>On the skill, during a teleport.</summary>
public struct UnitTeleportSkillWaitRuntime : IStructComponent
{
    /// <summary>Seconds left.</summary>
    public float timer;
}
