namespace Orrery.Gameplay;

// Estimates the strength of a fighter from its card and its visible health.
public sealed partial class TacticAI
{
    /// <summary>
    /// How much each world unit of splash radius, each additional target and each world unit of range add to the value of an attack. Determined by letting
    /// bots play against each other.
    /// </summary>
    const float splashWorth = 0.25f,
        targetWorth = 0.4f,
        reachWorth = 0.14f;

    /// <summary>The share of hits by burning ground that find a target, since units leave it if they can.</summary>
    const float fireWorth = 0.4f;

    /// <summary>For cards whose units become stronger with time, the bot assumes this age in seconds.</summary>
    const float assumedAge = 60f;

    /// <summary>The health with which a main base counts as a defender. It needn't be destroyed to beat the others.</summary>
    const float hallAsFighter = 300f;

    // Cached values, which only depend on the content.
    readonly Dictionary<UnitType, (Force force, float health)> kinds = [];

    public Force ForceOf(in Entity unit)
    {
        UnitType type = unit.Read<UnitTypeComponent>().unitType;
        var (kind, health) = Weigh(type);
        // Levels increase damage and health by the same factor.
        float level = UnitUtils.GetMaxHealth(in unit) / health,
            left = type == UnitType.MainBase ? hallAsFighter : UnitUtils.GetHealth(in unit) + unit.Read<UnitArmorRuntime>().value;
        bool isFlyer = kind.airHealth > 0f;
        return (kind * level) with { groundHealth = isFlyer ? 0f : left, airHealth = isFlyer ? left : 0f };
    }

    /// <summary>Returns the strength of all units that the card creates.</summary>
    public Force ForceOf(in Unit card)
    {
        var data = container.unitsFeature.GetLoadedDataConfig(card.type, ensureLoad: true)!;
        float level = 1f + data.Read<UnitUpgradeLevels>().growth * math.max(0, card.upgradeLevel - 1);
        foreach (var later in data.Read<UnitUpgradeByTimeLevels>().levels ?? [])
            level *= later.time < assumedAge ? later.factor : 1f;
        return Weigh(card.type).force * (level * math.max(1, data.Read<BuildUnitCount>().value));
    }

    /// <summary>Returns the values at the first level.</summary>
    (Force force, float health) Weigh(UnitType type)
    {
        if (kinds.TryGetValue(type, out var known))
            return known;
        if (container.unitsFeature.GetDataConfigHeader(type) == null)
            return kinds[type] = (default, 1f);
        var data = container.unitsFeature.GetLoadedDataConfig(type, ensureLoad: true)!;
        float health = math.max(1f, data.Read<UnitHealth>().value),
            all = health + data.Read<UnitArmor>().value,
            crowd = WorthInCrowd(data);
        bool isFlyer = data.Read<UnitTypeComponent>().unitGroup == UnitGroupType.AirUnit;
        var force = new Force(
            DamagePerSecond(data, UnitGroupType.GroundUnit) * crowd,
            DamagePerSecond(data, UnitGroupType.AirUnit) * crowd,
            isFlyer ? 0f : all,
            isFlyer ? all : 0f
        );
        return kinds[type] = (force, health);
    }

    static float DamagePerSecond(DataConfig data, UnitGroupType victims)
    {
        float pause = math.max(0.1f, data.Read<UnitFireCooldown>().average);
        var light = data.Read<HealInRangePerAttack>();
        foreach (var item in data.Read<UnitDamage>().items ?? [])
        {
            // Damage to a single unit type says little about the damage to others.
            if (item.type != UnitType.None)
                continue;
            float perSecond = (item.damageFrom + item.damageTo) * 0.5f * item.attackChance / pause;
            // A healer's value is the health that it restores, including to units around its target.
            if (perSecond < 0f)
                return light.healthValue * light.range * splashWorth / pause - perSecond;
            if (item.groupType == victims)
                return perSecond + (data.Read<UnitAutoDamage>() is { time: > 0f } poison ? poison.damage / poison.time : 0f);
        }
        return 0f;
    }

    /// <summary>
    /// Returns a factor for units that hit several targets at once, and for those with a long range. These attack while others still wait for a free place
    /// in front.
    /// </summary>
    static float WorthInCrowd(DataConfig data)
    {
        var bullet = data.Read<BulletData>().config;
        float splash = bullet?.Read<BulletSplashDamage>().range ?? 0f;
        int others = math.clamp(data.Read<MultipleAttackTargets>().maxTargets - 1, 0, 2);
        return (1f + splash * splashWorth + others * targetWorth + CountBlowsOfFire(bullet)) * (1f + data.Read<UnitFireRange>().value * reachWorth);
    }

    /// <summary>Returns the damage of the burning ground that a shot leaves behind, relative to that of the shot.</summary>
    static float CountBlowsOfFire(DataConfig? bullet) =>
        bullet?.Read<BulletOnDestroyEffect>() is { effect: { } ground } left && ground.Read<AutoHitZone>() is { hitTime: > 0f } fire
            ? fireWorth * left.damageRate * ground.Read<DestroyByTime>().time / fire.hitTime * (1f + fire.range * splashWorth)
            : 0f;
}
