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
        place.value += way / distance * (unit.Read<Speed>().value * deltaTime);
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
