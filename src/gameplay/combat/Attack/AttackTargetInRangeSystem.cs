namespace Orrery.Gameplay;

/// <summary>
/// Controls the timing of attacks: a delay before the first shot, then one shot per cycle, with a pause after each series. After a shot, the unit searches
/// for targets again.
/// </summary>
public sealed partial class AttackTargetInRangeSystem : SystemBase, IAdvanceTick
{
    // How long a shot reveals its unit, in attack cycles.
    const float cyclesRevealed = 1.2f;

    // Radius of the largest fighters, so that the search also finds those of which only the edge is in range. Buildings are only hit if they are the target.
    const float maxFighterRadius = 2.5f;

    UnitAttackFeature feature = null!;
    FogOfWarFeature? fog;
    Filter units;

    public override void OnConstruct()
    {
        feature = GetFeature<UnitAttackFeature>();
        fog = world.GetFeature<FogOfWarFeature>();
        units = Filter.Create("Filter-AttackTargetInRangeSystem").With<AttackTargets>().With<IsActive>().With<UnitCanAttack>().Without<Destroy>().Push();
    }

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var unit in units)
            Attack(in unit, deltaTime);
    }

    void Attack(in Entity unit, float deltaTime)
    {
        if (UnitMovementUtils.IsMoving(in unit) && !unit.Has<UnitCanAttackOnMove>())
        {
            Disengage(in unit);
            return;
        }
        var targets = unit.Read<AttackTargets>().targets;
        if (!ChooseWhomToHeal(in unit, ref targets))
        {
            Disengage(in unit);
            return;
        }
        ref var current = ref unit.Get<CurrentAttackData>();
        for (int i = 0; i < targets.Length; i++)
        {
            if (!IsUsable(in unit, targets[i]))
                continue;
            current.direction = GetDirection(in unit, targets[i]);
            break;
        }
        current.cooldown = unit.Read<UnitFirstFireCooldownCurrent>().value;
        current.firstCooldown = 1;
        if (current.cooldown > 0f)
            return;

        ref readonly var rhythm = ref unit.Read<UnitFireCooldown>();
        ref var cycle = ref unit.Get<AttackCooldown>();
        current.cooldown = cycle.value;
        current.attackTime = cycle.attackTime;
        current.cooldownDuration = rhythm.value;
        current.firstCooldown = 0;
        if (!unit.Has<IsUnitMelee>() && !HasTargetInReach(in unit, in targets))
        {
            unit.Remove<AttackTargets>();
            return;
        }
        bool hasBreak = unit.Has<UnitAttackBreak>();
        if (!Advance(ref cycle, in rhythm, hasBreak, deltaTime))
            return;
        if (cycle.attackTime >= 0f && cycle.value <= rhythm.value - cycle.attackTime)
        {
            cycle.attackTime = -1f;
            if (unit.Has<UnitFireCone>())
                AddThoseInCone(in unit, ref targets);
            Fire(in unit, in targets, rhythm.value);
        }
        else if (hasBreak)
        {
            unit.Remove<AttackTargets>();
        }
    }

    /// <summary>Returns false during the pause after a series.</summary>
    static bool Advance(ref AttackCooldown cycle, in UnitFireCooldown rhythm, bool hasBreak, float deltaTime)
    {
        if (cycle.value > 0f)
        {
            if (!hasBreak)
                cycle.value -= deltaTime;
            return true;
        }
        // How long ago the cycle should have started. This is subtracted from the next one, or attack times would be rounded up to whole ticks.
        float late = math.min(-cycle.value, deltaTime);
        if (!hasBreak)
            late += deltaTime;
        if (rhythm.queueCount >= 1)
        {
            if (cycle.queueCount >= rhythm.queueCount)
            {
                AdvancePause(ref cycle, deltaTime);
                if (cycle.queueCount >= rhythm.queueCount)
                    return false;
                late -= deltaTime + math.max(cycle.queueCooldown, -deltaTime);
            }
            cycle.queueCount++;
            cycle.queueCooldown = rhythm.queueCooldown;
        }
        (cycle.value, cycle.attackTime) = (rhythm.value - late, rhythm.attackTime);
        return true;
    }

    /// <summary>When the pause is over, the next shot starts a new series.</summary>
    internal static void AdvancePause(ref AttackCooldown cycle, float deltaTime)
    {
        cycle.queueCooldown -= deltaTime;
        if (cycle.queueCooldown <= 0f)
            cycle.queueCount = 0;
    }

    void Fire(in Entity unit, in StackArray10<Entity> targets, float cycleTime)
    {
        bool hasFired = false;
        for (int i = 0; i < targets.Length; i++)
        {
            var target = targets[i];
            // One of the two may have been captured since the target was chosen.
            if (!IsUsable(in unit, in target) || !UnitUtils.MayTarget(in unit, in target, out _))
                continue;
            var direction = GetDirection(in unit, in target);
            // A unit with several targets faces the first one.
            if (!hasFired)
                unit.Get<CurrentAttackData>().direction = direction;
            hasFired = true;
            if (!unit.Has<UnitDamageRuntime>() || unit.ReadStatic<BulletData>().config is not { } shot)
                continue;
            var bullet = SpawnBullet(in unit, in target, direction, shot);
            Reveal(in unit, in bullet, UnitUtils.GetOwner(in target), cycleTime);
        }
        unit.Remove<AttackTargets>();
        if (!hasFired)
        {
            unit.Remove<CurrentAttackData>();
            return;
        }
        feature.onFireSoundEvent?.Execute(in unit);
        unit.Get<UnitStats>().attacksCount++;
        unit.Set(new IsUnitAttackNow { targets = targets }, ComponentLifetime.NotifyAllSystems);
    }

    Entity SpawnBullet(in Entity unit, in Entity target, float2 direction, DataConfig shot)
    {
        var bullet = world.AddEntity("Bullet");
        if (unit.Has<UnitIsHealer>())
            bullet.Set(new IsBulletHeal());
        var facing = quaternion.LookRotation(new float3(direction.x, 0f, direction.y), float3.up);
        bullet.SetPosition(feature.GetBulletStartPoint(unit.GetPosition(), facing, unit.Read<BulletPoint>().offset));
        bullet.SetAs<UnitAttackLayer>(in unit);
        bullet.SetAs<UnitDamageRuntime>(in unit);
        bullet.SetAs<UnitFireRangeRuntime>(in unit);
        BulletUtils.SpawnBullet(in bullet, unit.GetUnitRO(), UnitUtils.GetOwner(in unit), target.GetUnitRO(), shot);
        return bullet;
    }

    void Reveal(in Entity unit, in Entity bullet, in Entity toPlayer, float cycleTime)
    {
        if (fog == null)
            return;
        float time = math.max(fog.revealMinTime, cycleTime * cyclesRevealed);
        bool isHealer = unit.Has<UnitIsHealer>();
        FogOfWarUtils.RevealTemporarily(unit, toPlayer, fog.revealRangeOnAttack, time, isHealer);
        FogOfWarUtils.RevealTemporarily(bullet, toPlayer, fog.revealRangeOnAttack, time, isHealer);
    }

    /// <summary>Returns false if there is no unit to heal. A healer that can heal itself only does so if no other unit is hurt.</summary>
    static bool ChooseWhomToHeal(in Entity unit, ref StackArray10<Entity> targets)
    {
        if (!UnitUtils.IsHealer(in unit, out bool ignoreSelf))
            return true;
        for (int i = 0; i < targets.Length; i++)
            if (targets[i] != unit && targets[i].IsAlive() && UnitUtils.CanHeal(in unit, targets[i], checkConnection: false))
                return true;
        if (ignoreSelf)
            return false;
        targets[0] = unit;
        return true;
    }

    bool HasTargetInReach(in Entity unit, in StackArray10<Entity> targets)
    {
        for (int i = 0; i < targets.Length; i++)
            if (IsUsable(in unit, targets[i]) && AttackUnitUtils.IsTargetInRange(in unit, targets[i], rangeFactor: 1f))
                return true;
        return false;
    }

    bool IsUsable(in Entity unit, in Entity target) =>
        target.IsAlive() && (fog == null || unit.Has<IsFogOfWarIgnore>() || FogOfWarFeature.IsVisibleToPlayer(in target, UnitUtils.GetOwner(in unit)));

    static float2 GetDirection(in Entity unit, in Entity target)
    {
        var offset = target.GetPosition() - unit.GetPosition();
        return new float2(offset.x, offset.z);
    }

    static void Disengage(in Entity unit)
    {
        unit.Remove<CurrentAttackData>();
        unit.Remove<AttackTargets>();
    }
}
