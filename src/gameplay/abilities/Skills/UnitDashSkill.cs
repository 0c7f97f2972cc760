namespace Orrery.Gameplay;

/// <summary>The unit dashes towards the target that its player has chosen.</summary>
public struct UnitDashSkill : IStructComponent
{
    /// <summary>Maximum distance to the target at which a dash starts, in world units.</summary>
    public float range;

    /// <summary>Minimum time between two dashes, in seconds.</summary>
    public float time;

    /// <summary>Speed in world units per second.</summary>
    public float speed;

    /// <summary>The dash is cancelled after this many seconds.</summary>
    public float timeout;
}

/// <summary>On the skill.</summary>
public struct UnitDashSkillCooldown : IStructComponent
{
    /// <summary>Seconds until the next dash is possible. Can be negative.</summary>
    public float timer;
}

/// <summary>On the unit, during a dash.</summary>
public struct UnitDashSkillActive : IStructComponent
{
    public Entity target;
    public float speed;

    /// <summary>Seconds until the dash is cancelled.</summary>
    public float timeout;
    public float range;
}
