using Hollin;

namespace Loam.ECS.Tests.Sample;

sealed class ReinforceSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-ReinforceSystem").With<IsPlayer>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        ref var mana = ref player.Get<Mana>();
        mana.value += 8f * deltaTime;
        if (mana.value < 1f || CountUnits(player) >= world.ReadSharedData<MatchRules>().unitsPerPlayer)
            return;
        mana.value -= 1f;
        var place = new float2(world.GetRandomRange(-10f, 10f), world.GetRandomRange(-10f, 10f));
        SampleBattle.AddUnit(world, player, place);
    }

    static int CountUnits(in Entity player)
    {
        int count = 0;
        foreach (var unit in Worlds.currentWorld.GetFeature<SampleFeature>()!.units)
            if (unit.Read<Owner>().player == player)
                count++;
        return count;
    }
}

sealed class FindTargetSystem : ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-FindTargetSystem").With<Attack>().Without<Target>().Without<IsStunned>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime)
    {
        var best = Entity.Empty;
        float bestDistance = float.MaxValue;
        var place = unit.Read<Place>().value;
        foreach (var other in Worlds.currentWorld.GetFeature<SampleFeature>()!.units)
        {
            float distance = math.distancesq(place, other.Read<Place>().value);
            if (distance < bestDistance && other.Read<Owner>().player != unit.Read<Owner>().player)
                (best, bestDistance) = (other, distance);
        }
        if (!best.IsEmpty())
            unit.Set(new Target { value = best });
    }
}

sealed class ForgetDeadTargetSystem : ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-ForgetDeadTargetSystem").With<Target>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime)
    {
        if (!unit.Read<Target>().value.IsAlive())
            unit.Remove<Target>();
    }
}

sealed class MoveToTargetSystem : ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-MoveToTargetSystem").With<Target>().With<Speed>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime)
    {
        var way = unit.Read<Target>().value.Read<Place>().value - unit.Read<Place>().value;
        float distance = way.length;
        if (distance <= unit.Read<Attack>().range)
            return;
        ref var place = ref unit.Get<Place>();
        place.value += way / distance * (unit.Read<Speed>().value * (unit.Has<IsHurried>() ? 2f : 1f) * deltaTime);
        ref var trail = ref unit.Get<Trail>();
        trail.places[Worlds.currentWorld.GetState().allocator, trail.next++ % Trail.length] = place.value;
    }
}

sealed class AttackSystem : ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-AttackSystem").With<Attack>().With<Target>().Without<IsStunned>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime)
    {
        ref var attack = ref unit.Get<Attack>();
        attack.secondsLeft -= deltaTime;
        var target = unit.Read<Target>().value;
        if (attack.secondsLeft > 0f || !target.IsAlive() || math.distance(unit.Read<Place>().value, target.Read<Place>().value) > attack.range)
            return;
        attack.secondsLeft = unit.Has<IsRaging>() ? attack.period / 2f : attack.period;
        var hit = new Entity("Hit");
        hit.Set(new Target { value = target });
        hit.Set(new DamageTaken { by = unit, amount = attack.damage }, ComponentLifetime.NotifyAllSystems);
        if (Worlds.currentWorld.GetRandomValue() < 0.2f)
            target.Set(default(IsStunned), ComponentLifetime.NotifyAllSystemsBelow, 0.3f);
    }
}

sealed class ApplyDamageSystem : ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-ApplyDamageSystem").With<DamageTaken>().With<Target>().Push();

    public void AdvanceTick(in Entity hit, in float deltaTime)
    {
        var damage = hit.Read<DamageTaken>();
        var target = hit.Read<Target>().value;
        hit.Destroy();
        if (!target.IsAlive())
            return;
        ref var health = ref target.Get<Health>();
        health.value -= damage.amount;
        if (health.value > 0f)
        {
            target.Set(default(IsRaging), ComponentLifetime.NotifyAllSystems, 1f);
            return;
        }
        var killer = damage.by.IsAlive() ? damage.by.Read<Owner>().player : Entity.Empty;
        if (!killer.IsEmpty())
            killer.Get<Score>().kills++;
        target.Destroy();
    }
}

sealed class HealSystem : SystemBase, IAdvanceTick, IAdvanceTickStep
{
    Filter wounded;

    public Tick step => 5;

    public override void OnConstruct() => Filter.Create("Filter-HealSystem").With<Health>().Without<IsRaging>().Push(ref wounded);

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var unit in wounded)
            if (unit.Read<Health>().value < 10f)
                unit.Get<Health>().value += 0.5f;
    }
}

/// <summary>Healers speed up the wounded around them for a while.</summary>
sealed class AuraSystem : SystemBase, ISystemFilter
{
    Filter wounded;

    public override void OnConstruct() => Filter.Create("Filter-AuraSystem-Wounded").With<Health>().With<Speed>().Without<IsHurried>().Push(ref wounded);

    public Filter CreateFilter() => Filter.Create("Filter-AuraSystem").With<IsHealer>().WithinTicks(3, WithinType.GroupByEntityId).Push();

    public void AdvanceTick(in Entity healer, in float deltaTime)
    {
        foreach (var unit in wounded)
            if (unit.Read<Health>().value < 6f && math.distance(unit.Read<Place>().value, healer.Read<Place>().value) < 4f)
                unit.Set(default(IsHurried), ComponentLifetime.NotifyAllSystemsBelow, world.GetRandomRange(0.2f, 0.8f));
    }
}

sealed class ShootSystem : ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-ShootSystem").With<IsHealer>().With<Target>().Without<IsStunned>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime)
    {
        if (Worlds.currentWorld.GetRandomValue() > 0.1f)
            return;
        var bullet = new Entity("Bullet", EntityFlag.DestroyWithoutComponents);
        bullet.Set(
            new Bullet
            {
                by = unit,
                target = unit.Read<Target>().value,
                secondsLeft = 0.5f,
            }
        );
        bullet.SetAs<Place>(unit);
    }
}

/// <summary>A bullet that has arrived loses all components, which removes the entity.</summary>
sealed class FlySystem : ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-FlySystem").With<Bullet>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        ref var bullet = ref entity.Get<Bullet>();
        bullet.secondsLeft -= deltaTime;
        if (bullet.secondsLeft > 0f)
            return;
        if (bullet.target.IsAlive())
            new Entity("Hit")
                .Set(new Target { value = bullet.target })
                .Set(new DamageTaken { by = bullet.by, amount = 1f }, ComponentLifetime.NotifyAllSystems);
        entity.Remove<Bullet>();
        entity.Remove<Place>();
    }
}

/// <summary>Rewards some kills with mana. Runs after all other systems.</summary>
sealed class RewardSystem : SystemBase, IAdvanceTickPost
{
    public void AdvanceTickPost(in float deltaTime)
    {
        foreach (var player in GetFeature<SampleFeature>().players)
            if (player.TryRead<Score>(out var score) && score.kills % 10 == 9)
                player.Get<Mana>().value += deltaTime;
    }
}

/// <summary>Turns some units into healers and back.</summary>
sealed class RetrainSystem : SystemBase, IAdvanceTickPre
{
    Filter fighters;

    public override void OnConstruct() => Filter.Create("Filter-RetrainSystem").Any<Attack, IsHealer>().With<Speed>().Push(ref fighters);

    public void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in fighters)
        {
            if (world.GetRandomRange(0, 200) != 0)
                continue;
            if (!unit.Remove<IsHealer>())
                unit.Set<IsHealer>();
        }
    }
}
