using Orrery.Gameplay;
using Orrery.Testing;
using DamageItems = Loam.ECS.Collections.LowLevel.MemArrayAllocator<Orrery.Gameplay.UnitDamageRuntime.Item>;
using float3 = Hollin.float3;

namespace Orrery.Tests.Abilities;

/// <summary>One fighter before one target, far from all others.</summary>
sealed class Trial
{
    public const float targetHealth = 200f,
        targetReach = 20f,
        targetSpeed = 8f;

    // Beyond its full health, so that it never falls.
    const float muchHealth = 100_000f;
    const float manyArmor = 100_000f;
    const int columns = 12,
        fiddler = 1101,
        yard = 1003;

    public readonly Question question;
    public readonly Entity unit,
        target,
        friend,
        second;
    public readonly List<float> hits = [],
        taken = [],
        secondHits = [];
    public readonly List<int> attacks = [];
    readonly List<float> armors = [],
        healths = [],
        poison = [];
    readonly int[] perks;
    readonly float distance;
    readonly bool isHealer;

    public float health,
        armor,
        sight,
        speed,
        warmth,
        usualHit,
        flyersHit,
        lost,
        mostHurt,
        armorLost,
        pierced,
        mended,
        friendMended,
        shotSpeed,
        splash,
        manaForOwner,
        manaForFoe;

    /// <summary>The target's lowest speed and reach.</summary>
    public float slowest = targetSpeed,
        shortest = targetReach;
    public int stuns;
    public bool isTargetDown,
        hasRisen;
    float lastHits,
        lastOwn,
        startHealth,
        keptHealth;
    int firstHit = -1,
        tick;
    bool isTargetStunned;

    public float growth => UnitUtils.GetMaxHealth(unit) / health;
    public bool flies { get; }
    public bool isMelee => unit.Has<IsUnitMelee>();
    public float reach => unit.Read<UnitFireRangeRuntime>().value;
    public float cost => Cards.GetManaCost(header, Stack(perks));
    public float calls => Cards.GetCardCount(header, Stack(perks));
    public float rest => Cards.GetCooldown(header, Stack(perks), BattleHost.account.GetTier(question.fighter));

    public IEnumerable<Entity> units => ((Entity[])[unit, target, friend, second]).Where(static unit => !unit.IsEmpty());

    // Some grow with each blow, up to a limit.
    public float hit => hits.LastOrDefault();
    public float secondHit => secondHits.LastOrDefault();

    DataConfig header => Worlds.current.GetFeature<UnitsFeature>()!.GetDataConfigHeader(question.fighter)!;
    static UnitPerksFeature Cards => Worlds.current.GetFeature<UnitPerksFeature>()!;

    public Trial(Question question, Side side, int index)
    {
        (this.question, perks) = (question, side.perks);
        int foe = 3 - side.player;
        var place = new float3(index % columns * 23f - 138f, 0f, index / columns * 12.5f - 68f);
        unit = ArmyCommander.Spawn(question.fighter, side.player, place, side.hasSkills);
        unit.Set(new Orrery.Gameplay.UnitPerks { perks = Stack(perks) });
        unit.Remove<UnitCanMove>();
        // Others ignore it.
        unit.Remove<UnitDamagable>();
        unit.Set(new IsFogOfWarIgnore());
        float reach = unit.Read<UnitFireRange>().value;
        distance = unit.Has<IsUnitMelee>() ? 1.5f + reach : MathF.Max(unit.Read<UnitFireMinRange>().value + 2f, MathF.Min(reach * 0.6f, 8f));
        isHealer = unit.Has<UnitIsHealer>();
        flies = unit.Read<UnitMovementLayer>().value == Layer.Air;
        target = SpawnTarget(isHealer ? side.player : foe, place + new float3(distance, 0f, 0f), question.promise.target);
        unit.Set(new ManualAttackTarget { entity = target });
        if (question.promise.hasFriend)
            friend = SpawnTarget(side.player, place - new float3(3f, 0f, 0f), UnitGroupType.GroundUnit);
        if (question.promise.secondBehind > 0f)
            second = SpawnTarget(foe, place + new float3(distance + question.promise.secondBehind, 0f, 0f), UnitGroupType.GroundUnit);
    }

    static Entity SpawnTarget(int player, float3 place, UnitGroupType group)
    {
        var config = new DataConfig
        {
            set =
            [
                new UnitHealth { value = targetHealth },
                new UnitArmor(),
                new UnitDamagable(),
                new UnitRadius { value = 1f },
                new UnitTypeComponent { unitType = group == UnitGroupType.Building ? yard : fiddler, unitGroup = group },
                new UnitMovementLayer { value = group == UnitGroupType.AirUnit ? Layer.Air : Layer.Ground },
                new UnitFireRange { value = targetReach },
                new FogOfWarRange { value = targetReach },
                new Speed { value = targetSpeed },
                new IsStunningAffect(),
                new UnitCanMove(),
            ],
        };
        var target = UnitUtils.Spawn(config, Worlds.current.GetFeature<PlayersFeature>()!.GetPlayerEntityByActorId(player));
        target.SetPosition(place);
        if (group == UnitGroupType.Building)
            target.Set(new IsBuilding());
        return target;
    }

    /// <summary>Call it after perks were applied. From now on, hits have equal damage.</summary>
    public void Begin()
    {
        (health, armor) = (UnitUtils.GetMaxHealth(unit), unit.Read<UnitArmorMaxRuntime>().value);
        (sight, speed) = (unit.Read<FogOfWarRangeRuntime>().value, unit.Read<SpeedRuntime>().value);
        warmth = unit.Read<HealInRangePerAttackRuntime>().range;
        int price = header.Read<ManaCost>().cost;
        manaForOwner = 100f * unit.Read<OnUnitDestroyMana>().valueToLoser / price;
        manaForFoe = 100f * unit.Read<OnUnitDestroyMana>().valueToHitter / price;
        flyersHit = Find(UnitGroupType.AirUnit, type: 0).attackChance;
        usualHit = Level(ref unit.Get<UnitDamageRuntime>().items);
        if (unit.Has<HitOnDestroyRuntime>())
            Level(ref unit.Get<HitOnDestroyRuntime>().damage);
        if (question.promise.isAtTheEdge)
            StandAtTheEdge();
        question.promise.prepare?.Invoke(this);
        startHealth = UnitUtils.GetHealth(unit);
    }

    UnitDamageRuntime.Item Find(UnitGroupType group, int type)
    {
        foreach (var item in unit.Read<UnitDamageRuntime>().items.AsSpan(in Worlds.current.currentState!.allocator))
            if (item.groupType == group && (item.type == 0 || item.type == type))
                return item;
        return default;
    }

    public float GetDamageTo(UnitGroupType group, int type) => Find(group, type).damageTo;

    static float Level(ref DamageItems items)
    {
        float onGround = 0f;
        for (int i = 0; i < items.Length; i++)
        {
            ref var item = ref items[in Worlds.current.currentState!.allocator, i];
            item.attackChance = 1f;
            item.damageFrom = item.damageTo = (item.damageFrom + item.damageTo) / 2f;
            if (item.groupType is UnitGroupType.GroundUnit)
                onGround = item.damageTo;
        }
        return onGround;
    }

    void StandAtTheEdge()
    {
        if (isMelee)
            return;
        float plain = unit.Read<SourceConfig>().config.GetData()!.Read<UnitFireRange>().value;
        float reach = AttackUnitUtils.GetRadius(target) + plain * (1f + question.numbers[0] * 0.006f);
        target.SetPosition(unit.GetPosition() + new float3(reach, 0f, 0f));
    }

    public void GiveTargetArmor()
    {
        target.Get<UnitArmorMax>().value = manyArmor;
        target.Get<UnitArmorRuntime>().value = manyArmor;
    }

    public void Hurt(float left)
    {
        unit.Get<UnitHealthRuntime>().value = health * left;
        unit.Set(new Damage { regular = 0.1f });
    }

    public void KeepHealth(float share) => keptHealth = health * share;

    public void Survive() => keptHealth = unit.Get<UnitHealthMax>().value = muchHealth;

    public void BreakArmor() => unit.Get<UnitArmorRuntime>().value = 0f;

    public void FallBesideTarget()
    {
        unit.SetPosition(target.GetPosition());
        UnitUtils.Kill(unit, silent: false);
    }

    public void RecordHit(in DamageHit hit)
    {
        if (hit.unit == target)
            lastHits += hit.value;
        if (hit.unit == unit && hit.unitSource == target)
            taken.Add(hit.value);
        if (hit.unitSource != unit)
            return;
        if (hit.unit == second)
            secondHits.Add(hit.value);
        if (hit.unit != target)
            return;
        hits.Add(MathF.Abs(hit.value));
        lastOwn += hit.value;
        if (firstHit < 0)
            firstHit = tick;
    }

    /// <summary>Call it once a tick. Heals the target afterwards.</summary>
    public void Record()
    {
        tick++;
        float lost = tick > 1 ? muchHealth - UnitUtils.GetHealth(target) : 0f;
        this.lost += lost;
        poison.Add(lost - lastHits);
        target.Get<UnitHealthRuntime>().value = isHealer ? targetHealth / 2f : muchHealth;
        if (target.Read<UnitArmorMax>().value > 0f)
        {
            // Armour lost per point of damage. Burning in the same tick adds to it, so the lowest value is the hit's.
            float loss = (manyArmor - target.Read<UnitArmorRuntime>().value) / lastOwn;
            if (lastOwn > 0f && lastOwn == lastHits && (armorLost <= 0f || loss < armorLost))
                (armorLost, pierced) = (loss, lost / lastOwn);
            target.Get<UnitArmorRuntime>().value = manyArmor;
        }
        lastHits = lastOwn = 0f;
        slowest = MathF.Min(slowest, target.Read<SpeedRuntime>().value);
        shortest = MathF.Min(shortest, target.Read<UnitFireRangeRuntime>().value);
        if (!isTargetStunned && target.Has<IsUnitStunned>())
            stuns++;
        isTargetStunned = target.Has<IsUnitStunned>();
        isTargetDown |= target.Read<UnitMovementLayerRuntime>().value == Layer.Ground;
        if (friend.IsAlive())
        {
            friendMended += tick > 1 ? UnitUtils.GetHealth(friend) - targetHealth / 2f : 0f;
            friend.Get<UnitHealthRuntime>().value = targetHealth / 2f;
        }
        if (second.IsAlive())
            second.Get<UnitHealthRuntime>().value = muchHealth;
        if (!unit.IsAlive())
            return;
        if (keptHealth > 0f)
            unit.Get<UnitHealthRuntime>().value = keptHealth;
        mostHurt = MathF.Max(mostHurt, health + armor - UnitUtils.GetHealth(unit) - unit.Read<UnitArmorRuntime>().value);
        healths.Add(UnitUtils.GetHealth(unit));
        armors.Add(unit.Read<UnitArmorRuntime>().value);
        mended = UnitUtils.GetHealth(unit) - startHealth;
        if (unit.Read<UnitStats>().attacksCount > attacks.Count)
            attacks.Add(tick);
    }

    /// <summary>How much faster it attacks, in percent.</summary>
    public float GetPaceBeside(Trial other)
    {
        int last = Math.Min(attacks.Count, other.attacks.Count) - 1;
        return Promise.Gain(other.attacks[last] - other.attacks[0], attacks[last] - attacks[0]);
    }

    /// <summary>Percentage of hits with this multiple of the usual damage. Ignores deflected ones.</summary>
    public static float ShareOf(List<float> hits, float factor)
    {
        float usual = hits.Order().ElementAt(hits.Count / 2);
        return 100f * hits.Count(value => MathF.Abs(value / usual - factor) < 0.1f * factor) / hits.Count(value => value > 0.25f * usual);
    }

    public float secondsToFirstHit => firstHit < 0 || attacks.Count == 0 ? 0f : (firstHit - attacks[0]) * TestBattle.tick;

    /// <summary>Percent of its health, at the end.</summary>
    public float mendedASecond => 100f * (healths[^1] - healths[^61]) / health / 2f;

    /// <summary>After a hit; 0 for never.</summary>
    public float secondsToMend => Promise.SecondsToRise(healths);

    public float GetPoison(float seconds) => poison.Skip(firstHit).Take((int)((seconds + 0.7f) / TestBattle.tick)).Sum();

    /// <summary>Armour regained at this time, in percent of its maximum.</summary>
    public float GetArmorAfter(float seconds)
    {
        int then = (int)(seconds / TestBattle.tick) - 5;
        return 100f * (armors[then + 10] - armors[then - 10]) / armor;
    }

    static StackArray10<int> Stack(int[] perks)
    {
        var stack = new StackArray10<int>(perks.Length);
        for (int i = 0; i < perks.Length; i++)
            stack[i] = perks[i];
        return stack;
    }
}
