namespace Orrery.Gameplay;

/// <summary>The unit is suddenly beside the target that its player has chosen.</summary>
public struct UnitTeleportSkill : IStructComponent
{
    /// <summary>Seconds from one jump to the next.</summary>
    public float cooldown;

    /// <summary>World units.</summary>
    public float range;

    /// <summary>Factor on the damage of the strike with which it arrives; 0 for none.</summary>
    public float firstAttackMultiplier;
}

/// <summary>On the skill, between departure and arrival.</summary>
public struct UnitTeleportSkillWaitRuntime : IStructComponent
{
    /// <summary>Seconds left.</summary>
    public float timer;
}
