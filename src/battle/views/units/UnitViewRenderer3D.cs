using Hollin.Look;

namespace Orrery.Views;

/// <summary>Moves a unit's figure: which way it looks, how it walks and strikes, by what the unit does.</summary>
public sealed class UnitViewRenderer3D
{
    /// <summary>How the figure moves in one state of the unit.</summary>
    public sealed class Item
    {
        /// <summary>Least and greatest speed, in world units a second; negative for any.</summary>
        public float2 requiredSpeed = new(-1f, -1f);

        /// <summary>The state that the unit must be in. Any state if none is set.</summary>
        public UnitState unitState;

        public OrientationSource orientationSource;

        /// <summary>The figure turns by this share of the remaining angle per second; 0 turns it at once.</summary>
        public float rotationSpeed = 14f;

        /// <summary>0 stands, 1 walks.</summary>
        public float walk;

        /// <summary>Strikes in time with the unit's attack.</summary>
        public bool setCooldown;

        public AnimatorCooldown animatorCooldown = new() { animationDuration = 0.6f };
    }

    // Slower counts as standing.
    const float leastSpeed = 0.01f;

    const float secondsToWalk = 0.15f;

    // World units a second. A faster unit is shown walking, even if it only gives way to others.
    const float minStep = 1f;

    // Shares of the attack animation: when the blow lands, and the least that the wind-up takes.
    const float strike = 0.5f,
        minWindUp = 0.2f;

    public Item[] items = [];

    Figure? figure;
    Item? active;
    CurrentAttackData attack;
    float walk,
        yaw,
        targetYaw;
    float3 place;
    bool isStunned,
        turnsAtOnce;

    public void Initialize(Figure figure)
    {
        this.figure = figure;
        active = null;
        walk = 0f;
        yaw = targetYaw = figure.yaw;
        isStunned = false;
        ApplyScale(1f);
    }

    public void ApplyScale(float scale) => figure!.scale = scale;

    public void Apply(in Entity entity, bool immediately)
    {
        isStunned = entity.Has<IsUnitStunned>();
        turnsAtOnce |= immediately;
        var movement = entity.Read<CurrentMovementData>();
        active = Find(movement.speed, StateOf(in entity, movement.speed));
        if (active == null)
            return;
        attack = entity.Read<CurrentAttackData>();
        var direction = active.orientationSource switch
        {
            OrientationSource.AttackData => attack.direction,
            OrientationSource.MoveData => movement.direction,
            _ => float2.zero,
        };
        if (direction.lengthSquared > 0.01f)
            targetYaw = math.atan2(direction.x, direction.y);
        else if (active.orientationSource == OrientationSource.MoveData && entity.Read<CurrentIdleData>() is { useDefaultRotation: true } idle)
            targetYaw = idle.defaultRotation * math.degToRad;
    }

    /// <param name="jolt">Radians by which a hit turns it aside.</param>
    /// <param name="position">Where the figure is seen now.</param>
    public void OnUpdate(float deltaTime, float jolt, float3 position)
    {
        bool takesSteps = math.distancesq(position, place) > minStep * minStep * deltaTime * deltaTime;
        place = position;
        if (active == null)
            return;
        if (isStunned)
        {
            // A stunned figure stops wherever it was in its step or its blow.
            figure!.walk = walk = figure.attack = 0f;
            return;
        }
        float turn = turnsAtOnce || active.rotationSpeed <= 0f ? 1f : math.min(1f, active.rotationSpeed * deltaTime);
        turnsAtOnce = false;
        yaw += MathF.IEEERemainder(targetYaw - yaw, 2f * math.PI) * turn;
        figure!.yaw = yaw + jolt;
        walk = math.towards(walk, takesSteps ? 1f : active.walk, deltaTime / secondsToWalk);
        figure.walk = walk;
        attack.cooldown = math.max(attack.cooldown - deltaTime, 0f);
        figure.attack = active.setCooldown ? Strike(active.animatorCooldown) : 0f;
    }

    /// <summary>Times the animation so that the blow lands when the unit's attack hits, whatever the length of its wind-up.</summary>
    float Strike(AnimatorCooldown motion)
    {
        float frame = motion.CalculateFrame(attack.cooldown, attack.cooldownDuration);
        float hit = math.max(attack.attackTime / motion.animationDuration, minWindUp);
        float phase = frame < hit ? frame / hit * strike : strike + frame - hit;
        return phase is > 0f and < 1f ? phase : 0f;
    }

    Item? Find(float speed, UnitState state)
    {
        foreach (var item in items)
        {
            bool fitsSpeed = item.requiredSpeed is { x: < 0f, y: < 0f } || (speed >= item.requiredSpeed.x && speed <= item.requiredSpeed.y);
            if (fitsSpeed && (item.unitState == UnitState.Undefined || state == UnitState.Undefined || item.unitState == state))
                return item;
        }
        return null;
    }

    UnitState StateOf(in Entity entity, float speed)
    {
        if (isStunned)
            return UnitState.Undefined;
        var state = speed >= leastSpeed ? UnitState.Move : UnitState.Idle;
        return entity.Has<CurrentAttackData>() ? state | UnitState.Attack : state;
    }
}
