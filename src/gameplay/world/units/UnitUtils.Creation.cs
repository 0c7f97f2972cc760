using Loam.ECS.Collections.LowLevel;

namespace Orrery.Gameplay;

/// <summary>Methods for creating, finding, damaging and healing units, which all battle features use. They run within a tick.</summary>
public static partial class UnitUtils
{
    /// <summary>Creates a unit from its template and the header of its card.</summary>
    public static Entity Spawn(DataConfig config, DataConfig configHeader, in Entity owner)
    {
        var unit = Worlds.current.AddEntity("Unit");
        configHeader.Apply(in unit, overrideIfExist: true);
        CreateUnit(in unit, config, in owner);
        return unit;
    }

    public static Entity Spawn(DataConfig config, in Entity owner)
    {
        var unit = Worlds.current.AddEntity("Unit");
        CreateUnit(in unit, config, in owner);
        return unit;
    }

    /// <summary>Converts an existing entity to a unit of the owner.</summary>
    public static void CreateUnit(in Entity entity, DataConfig config, in Entity owner)
    {
        config.Apply(in entity, overrideIfExist: true);
        // Needed from the start, since perks and card levels are applied before other systems mark new units.
        entity.Set(new IsUnit());
        ApplyAfterConfig(in entity);
        entity.Set(new IsActive());
        entity.Set(new IsActiveForPlayerCommands());
        entity.Set(new UnitInitialization(), ComponentLifetime.NotifyAllSystems);
        SetOwner(in entity, in owner, sendEvent: false);
        entity.Set(new IsNewUnitCreated(), ComponentLifetime.NotifyAllSystems);
        ref var level = ref entity.Get<UnitUpgradeLevel>();
        if (level.value == 0)
            level.value = 1;
        PlayerStatisticsUtils.OnUnitCreated(in owner, entity.Read<UnitTypeComponent>().unitType);
    }

    /// <summary>
    /// Must be called after a template was applied. Sets health and armour to their maximum, and the single damage entry if there is only one.
    /// </summary>
    public static void ApplyAfterConfig(in Entity entity)
    {
        SetSingleDamage(in entity);
        ResetUnitHealth(in entity);
        ResetUnitArmor(in entity);
    }

    public static void ResetUnitHealth(in Entity entity)
    {
        if (!entity.Has<UnitHealth>())
            return;
        float value = entity.Read<UnitHealth>().value;
        entity.Set(new UnitHealthMax { value = value });
        entity.Set(new UnitHealthRuntime { value = value });
        entity.Set(new UnitHealthMaxRuntime { value = value });
    }

    public static void ResetUnitArmor(in Entity entity)
    {
        if (!entity.Has<UnitArmor>())
            return;
        float value = entity.Read<UnitArmor>().value;
        entity.Set(new UnitArmorMax { value = value });
        entity.Set(new UnitArmorRuntime { value = value });
        entity.Set(new UnitArmorMaxRuntime { value = value });
    }

    /// <summary>Upgrades the unit to this level, or to its highest one. Entry i of the list leads from level i to i + 1.</summary>
    public static void UpgradeUnit(in Entity entity, int level)
    {
        if (!entity.TryReadStatic(out UnitUpgradeLevels upgrades))
            return;
        int target = math.min(level, upgrades.levels.Length);
        int reached = entity.Get<UnitUpgradeLevel>().value;
        if (reached >= target)
            return;
        for (; reached < target; reached++)
            ApplyLevel(in entity, upgrades.levels[reached].config);
        entity.Get<UnitUpgradeLevel>().value = target;
        entity.Set(new UpgradeUnitEvent { level = target }, ComponentLifetime.NotifyAllSystems);
    }

    /// <summary>Multiplies health and damage, including those of later levels. Only the first call has an effect.</summary>
    public static void Strengthen(in Entity unit, float factor)
    {
        if (factor == 1f || unit.Has<UnitStrength>())
            return;
        unit.Set(new UnitStrength { factor = factor });
        MultiplyStrength(in unit, factor, hasHealth: true, hasDamage: true, hasBurst: true);
        ApplyAfterConfig(in unit);
    }

    /// <summary>If the level changes health or armour, they are restored to their maximum.</summary>
    public static void ApplyLevel(in Entity entity, DataConfig level)
    {
        level.Apply(in entity, overrideIfExist: true);
        if (entity.Has<UnitStrength>())
            MultiplyStrength(in entity, entity.Read<UnitStrength>().factor, level.Has<UnitHealth>(), level.Has<UnitDamage>(), level.Has<HitOnDestroy>());
        SetSingleDamage(in entity);
        // If the level has no new value, the existing one may be reduced by damage, so it must not become the maximum.
        if (level.Has<UnitHealth>())
            ResetUnitHealth(in entity);
        if (level.Has<UnitArmor>())
            ResetUnitArmor(in entity);
    }

    /// <summary>
    /// Makes a living unit stronger or weaker, in addition to the effects of its card, perks and altars. Damage that it has taken remains, but the unit
    /// can't die from this.
    /// </summary>
    public static void Grow(in Entity entity, float factor)
    {
        float health = entity.Read<UnitHealthMax>().value * (factor - 1f);
        entity.Get<UnitHealthMax>().value += health;
        entity.Get<UnitHealthMaxRuntime>().value += health;
        float left = entity.Read<UnitHealthRuntime>().value;
        left = math.max(left + health, math.min(left, 1f));
        entity.Get<UnitHealth>().value = left;
        entity.Get<UnitHealthRuntime>().value = left;
        if (entity.Has<UnitArmor>())
        {
            float armor = entity.Read<UnitArmorMax>().value * (factor - 1f);
            entity.Get<UnitArmorMax>().value += armor;
            entity.Get<UnitArmorMaxRuntime>().value += armor;
            float worn = math.max(entity.Read<UnitArmorRuntime>().value + armor, 0f);
            entity.Get<UnitArmor>().value = worn;
            entity.Get<UnitArmorRuntime>().value = worn;
        }
        if (entity.Has<UnitDamageRuntime>())
            BulletUtils.MultiplyDamage(in entity, factor);
        if (entity.Has<HitOnDestroyRuntime>())
            entity.Get<HitOnDestroyRuntime>().damageMultiplier *= factor;
    }

    /// <summary>Gives the unit one level for each building of this type that its owner has.</summary>
    public static void CheckGlobalUpgrades(in Entity entity, Filter buildings, UnitType buildingType)
    {
        var owner = GetOwner(in entity);
        int count = 0;
        foreach (var building in buildings)
            if (GetOwner(in building) == owner && building.Read<UnitTypeComponent>().unitType == buildingType.id)
                count++;
        int got = entity.Read<GlobalUpgrades>().levels;
        if (count == got)
            return;
        if (!entity.TryReadStatic(out UnitUpgradeLevels upgrades) || upgrades.growth <= 0f)
            throw new InvalidOperationException($"{entity} gets levels from buildings, and its template has no UnitUpgradeLevels with growth.");
        int level = entity.Read<UnitUpgradeLevel>().value,
            next = math.min(level + count - got, upgrades.levels.Length);
        if (next == level)
            return;
        Grow(in entity, upgrades.FactorOf(next) / upgrades.FactorOf(level));
        entity.Get<UnitUpgradeLevel>().value = next;
        entity.Get<GlobalUpgrades>().levels = got + next - level;
    }

    /// <param name="sendEvent">Raises <see cref="OwnerChangedEvent"/> if the owner has changed.</param>
    public static void SetOwner(in Entity obj, in Entity owner, bool sendEvent)
    {
        if (sendEvent)
        {
            var old = obj.Read<Owner>().player;
            if (old != owner)
                obj.Set(new OwnerChangedEvent { oldOwner = old, newOwner = owner }, ComponentLifetime.NotifyAllSystems);
        }
        obj.Set(new Owner { player = owner });
        obj.Set(new Team { id = PlayerUtils.GetTeam(in owner) });
    }

    /// <summary>Returns the unit's owner, or the empty entity if there is none.</summary>
    public static Entity GetOwner(in Entity unit)
    {
        if (!unit.IsAlive())
            return Entity.Empty;
        var owner = unit.Read<Owner>().player;
        return owner.IsAlive() ? owner : Entity.Empty;
    }

    public static void SetTeam(in Entity unit, uint teamId) => unit.Set(new Team { id = teamId });

    public static uint GetTeam(in Entity unit) => unit.Read<Team>().id;

    public static bool IsNeutralOrEmpty(in Entity unit)
    {
        var owner = unit.Read<Owner>().player;
        return !owner.IsAlive() || owner.Has<IsPlayerNeutral>();
    }

    static void MultiplyStrength(in Entity unit, float factor, bool hasHealth, bool hasDamage, bool hasBurst)
    {
        if (hasHealth && unit.Has<UnitHealth>())
            unit.Get<UnitHealth>().value *= factor;
        if (hasDamage && unit.Has<UnitDamageRuntime>())
            Multiply(ref unit.Get<UnitDamageRuntime>().items, factor);
        if (hasBurst && unit.Has<HitOnDestroyRuntime>())
            Multiply(ref unit.Get<HitOnDestroyRuntime>().damage, factor);
    }

    static void Multiply(ref MemArrayAllocator<UnitDamageRuntime.Item> items, float factor)
    {
        for (int i = 0; i < items.Length; i++)
        {
            ref var item = ref items[in StateMemory, i];
            (item.damageFrom, item.damageTo) = (item.damageFrom * factor, item.damageTo * factor);
        }
    }

    static void SetSingleDamage(in Entity entity)
    {
        ref readonly var damage = ref entity.Read<UnitDamageRuntime>();
        if (damage.items.Length == 1)
            entity.Set(new UnitSingleDamage(in damage.items[in StateMemory, 0]));
    }

    static ref MemoryAllocator StateMemory => ref Worlds.current.currentState!.allocator;
}
