using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

// What a person has learnt after some evenings, whatever his idea. The figures are those that did best against the bots.
abstract partial class Plan
{
    /// <summary>An order to a place so near to the last one's would change nothing.</summary>
    const float samePlace = 12f;

    /// <summary>Before a zone's building, and around that place: who stands there is in the zone.</summary>
    const float beforeBuilding = 5.5f,
        inZone = 9f;

    /// <summary>From where enemies come before a zone is taken.</summary>
    const float guarding = 30f;

    /// <summary>Of the way between the halls. The middle is one's own too.</summary>
    const float ownHalf = 0.52f;

    /// <summary>So many times as strong as his army must enemies be before he runs.</summary>
    const float daring = 1.2f;

    const float stride = 30f,
        together = 22f,
        sight = 50f;

    /// <summary>So long he saves for one kind of card.</summary>
    const int stepsForKind = 10;

    /// <summary>Where the whole army was last sent.</summary>
    float3? orderedTo;

    /// <summary>Half of them flyers; the others in front, shooting, and dear ones behind these.</summary>
    protected void CallArmy(float3 target) =>
        CallBest(
            target,
            (steps / stepsForKind % 6) switch
            {
                1 => card => !IsShooter(card),
                3 => card => IsShooter(card) && !IsFlyer(card),
                5 => card => IsShooter(card) && CostOf(card) >= 4,
                _ => IsFlyer,
            }
        );

    /// <summary>Saves for the wanted card that gives most for its mana. With none of them left, any other will do.</summary>
    protected void CallBest(float3 target, Func<Unit, bool> isWanted)
    {
        var cards = deck.Where(card => PlayerUtils.GetCardCount(player, card.slotId) != 0 && IsAllowed(card)).ToList();
        if (cards.Count > 0 && cards.MaxBy(card => (isWanted(card), StrengthForMana(card))) is var best && PlayerUtils.HasMana(player, CostOf(best)))
            Call(best, target);
    }

    bool IsAllowed(Unit card) => PlayerUtils.CanBuild(player, DataOf(card).Read<UnitBuildRestrictions>(), units.allBuildings, checkCooldown: false, out _);

    /// <summary>By the figures on the card.</summary>
    float StrengthForMana(Unit card)
    {
        var data = DataOf(card);
        float blow = (data.Read<UnitDamage>().items ?? []).Select(static item => item.damageTo).FirstOrDefault(),
            health = data.Read<UnitHealth>().value + data.Read<UnitArmor>().value;
        return MathF.Sqrt(Math.Max(0f, blow) / data.Read<UnitFireCooldown>().value * health) * data.Read<BuildUnitCount>().value / CostOf(card);
    }

    /// <summary>True unless he saves for a mine.</summary>
    protected bool BuildMines() => !Build(mine) || IsFull();

    /// <summary>Fights whoever comes to the hall. In peace single fighters take free ground, and the others stand at the place.</summary>
    protected void Hold(float3 place)
    {
        if (FindAttacker() is { } attacker)
            AttackWithAll(attacker);
        // A new order would call back those who take ground.
        else if (!Settle() && (orderedTo is not { } last || math.distance(last, place) > samePlace))
            AttackWithAll(place);
    }

    /// <summary>Drags a fighter to free ground where none is yet. True when this step has gone into it.</summary>
    bool Settle()
    {
        if (steps % 2 == 0)
            return false;
        var (own, enemies, grounds) = (OwnFighters().ToList(), SeenEnemies().ToList(), FindGrounds());
        var idle = own.FindAll(unit => !grounds.Exists(place => IsBoundFor(in unit, place)));
        foreach (var place in grounds)
            if (idle.Count > 0 && !own.Exists(unit => IsBoundFor(in unit, place)) && !enemies.Exists(enemy => IsNear(in enemy, place, guarding)))
            {
                SendOne(idle.MinBy(unit => math.distance(unit.GetPosition(), place) / unit.Read<Speed>().value), place);
                return true;
            }
        return false;
    }

    /// <summary>Places on his half that aren't his and pay for being taken, the nearest first.</summary>
    protected List<float3> FindGrounds()
    {
        var found = new List<float3>();
        foreach (var building in units.allBuildings)
            if (
                building.TryRead(out IsZoneObject part)
                && !part.zone.Has<IsMainZone>()
                && UnitUtils.GetOwner(in part.zone) != player
                && (building.Read<PointResourceValue>().value > 0 || building.Has<IsFlag>() || building.Has<ManaProductionOnce>())
                && building.GetPosition() is var place
                && math.distance(place, home) < ownHalf * (math.distance(place, home) + math.distance(place, there))
            )
                found.Add(place + math.normalize(home - place) * beforeBuilding);
        return [.. found.OrderBy(place => math.distancesq(place, home))];
    }

    static bool IsBoundFor(in Entity unit, float3 place) =>
        UnitMovementUtils.IsMoving(in unit) && unit.Has<UnitHasOrder>()
            ? math.distance(unit.Read<UnitHasOrder>().targetPos, place) < inZone
            : IsNear(in unit, place, inZone);

    /// <summary>One stride of an army that keeps together, and fights whom it meets. From those who are stronger it runs home, and that is false.</summary>
    protected bool March(float3 goal)
    {
        var army = OwnFighters().OrderBy(unit => math.distancesq(unit.GetPosition(), goal)).ToList();
        if (army.Count == 0)
            return false;
        var middle = army[army.Count / 2].GetPosition();
        var near = SeenEnemies().Where(unit => IsNear(in unit, middle, sight)).OrderBy(unit => math.distancesq(unit.GetPosition(), middle)).ToList();
        if (Strength(near) > Strength(army) * daring)
        {
            SendAll(gatheringPlace);
            return false;
        }
        if (near.Count > 0)
            AttackWithAll(near[0].GetPosition());
        else if (math.distance(middle, goal) < sight)
            AttackWithAll(goal);
        else
            AttackWithAll(army.Count(unit => IsNear(in unit, middle, together)) > army.Count / 2 ? middle + math.normalize(goal - middle) * stride : middle);
        return true;
    }

    static float Strength(List<Entity> army) =>
        MathF.Sqrt(army.Sum(static unit => UnitUtils.GetHealth(in unit)) * army.Sum(static unit => TacticAI.GetUnitDamagePerSecond(in unit)));

    /// <summary>Whether the army is on its way to the other hall.</summary>
    bool isStriking;

    /// <summary>Sets out when there are so many, and goes on until half of them are left, the others are stronger or the hall is attacked. False while he doesn't.</summary>
    protected bool Strike(int wave)
    {
        int count = OwnFighters().Count();
        return isStriking = (count >= wave || (isStriking && count > wave / 2)) && FindAttacker() == null && March(there);
    }
}
