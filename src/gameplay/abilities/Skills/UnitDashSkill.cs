namespace Orrery.Gameplay;

/// <summary>The unit rushes at the target that its player has chosen.</summary>
public struct UnitDashSkill : IStructComponent
{
    /// <summary>World units from which it begins.</summary>
    public float range;

    /// <summary>Seconds from one dash to the next.</summary>
    public float time;

    /// <summary>World units a second.</summary>
    public float speed;

    /// <summary>Seconds after which it gives up.</summary>
    public float timeout;
}

/// <summary>On the skill.</summary>
public struct UnitDashSkillCooldown : IStructComponent
{
    /// <summary>Seconds left; it goes on below 0.</summary>
    public float timer;
}

/// <summary>On the unit, while a dash runs.</summary>
public struct UnitDashSkillActive : IStructComponent
{
    public Entity target;
    public float speed;

    /// <summary>Seconds left.</summary>
    public float timeout;
    public float range;
}
