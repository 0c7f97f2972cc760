namespace Orrery.Gameplay;

/// <summary>
/// Elixirs, which players choose before a battle. An elixir is activated by a certain event of its player, and then applies its actions. This also works
/// while the game is paused.
/// </summary>
public sealed class ElixirsFeature : Feature
{
    /// <summary>Raised when a player's choice is final, even if it is no elixir.</summary>
    public GlobalEvent? onPlayerAttachedElixir;

    /// <summary>Entries with the same id belong to the same elixir.</summary>
    public ElixirConfig[] elixirs = [];

    protected override void OnConstruct()
    {
        AddSystem<AttachElixirsToPlayersSystem>();
        AddSystem<NotifyPrespawnedUnitsSystem>();
        AddSystem<ElixirActivateOnBulletSpawnSystem>();
        AddSystem<ElixirActivateOnDamageHitSystem>();
        AddSystem<ElixirActivateOnBuildingSpawnSystem>();
        AddSystem<ElixirActivateOnManaProductionDayNightSystem>();
        AddSystem<ElixirActivateOnUnitSpawnSystem>();
        AddSystem<ElixirActivateOnUnitProductionStartedDayNightSystem>();
        AddSystem<ElixirActivateOnPlayerSpawnSystem>();
        AddSystem<ElixirModifyTriggerEntityDamageInZoneSystem>();
        AddSystem<ElixirModifyTriggerEntityDamageSystem>();
        AddSystem<ElixirModifyBuildingBuildTimeSystem>();
        AddSystem<ElixirModifyManaProductionTimeSystem>();
        AddSystem<ElixirModifyFireRangeSystem>();
        AddSystem<ElixirRaiseSightRangeSystem>();
        AddSystem<ElixirModifyUnitProductionTimeSystem>();
        AddSystem<ElixirModifyBuildingCostSystem>();
        AddSystem<ElixirModifyPeriodicalHealthImpactSystem>();
        AddSystem<ElixirModifyHealEfficiencyBuildingsSystem>();
        AddSystem<ElixirModifyHealEfficiencyUnitsSystem>();
        AddSystem<ElixirModifyZoneCatchTimeSystem>();
    }

    public void CreateAndAttachElixirEntity(int elixirId, in Entity playerEntity)
    {
        foreach (var entry in elixirs)
        {
            if (entry.elixirId != elixirId)
                continue;
            ref var root = ref playerEntity.Get<PlayerElixirsRoot>().entity;
            if (root.IsEmpty())
            {
                root = world.AddEntity("Elixirs");
                root.SetParent(in playerEntity, worldPositionStays: false);
            }
            var elixir = world.AddEntity("Elixir");
            elixir.SetParent(in root, worldPositionStays: false);
            entry.dataConfig!.Apply(in elixir, overrideIfExist: true);
        }
    }

    /// <summary>Finds the player's elixirs with this condition, up to ten, and returns the conditions as well.</summary>
    public static bool TryGetPlayersElixirs<T>(in Entity playerEntity, out StackArray10<Entity> foundElixirEntities, out StackArray10<T> foundElixirConditions)
        where T : struct, IComponentStatic
    {
        foundElixirEntities = default;
        foundElixirConditions = default;
        int count = 0;
        foreach (ref readonly var elixir in GetElixirs(in playerEntity))
        {
            if (!elixir.IsAlive() || !elixir.TryReadStatic(out T condition))
                continue;
            foundElixirEntities[count] = elixir;
            foundElixirConditions[count] = condition;
            if (++count == StackArray10<T>.MAX_LENGTH)
                break;
        }
        foundElixirEntities.Resize(count);
        foundElixirConditions.Resize(count);
        return count > 0;
    }

    public static void CreateElixirActivationEvent(
        in Entity triggerEntity,
        in Entity elixirEntity,
        in Entity elixirOwner,
        in Entity sourceUnit,
        in Entity targetUnit
    )
    {
        foreach (var item in elixirEntity.ReadStatic<ElixirSourceConfigsOverride>().configs ?? [])
            item.config?.Apply(in triggerEntity, overrideIfExist: true);
        foreach (var item in elixirEntity.ReadStatic<ElixirActivateConfigs>().configs ?? [])
        {
            var activation = Worlds.current.AddEntity("", EntityFlag.OneShot);
            item.config?.Apply(in activation, overrideIfExist: true);
            activation.Set(
                new ElixirActivateEvent
                {
                    triggerEntity = triggerEntity,
                    sourceUnit = sourceUnit,
                    targetUnit = targetUnit,
                    elixirOwner = elixirOwner,
                    elixirEntity = elixirEntity,
                },
                ComponentLifetime.NotifyAllSystemsBelow
            );
        }
    }

    /// <summary>Returns the factor by which the player's elixirs change the time between two mana payments in the current phase of the day.</summary>
    public static float GetManaProductionTimeMultiplier(in Entity playerEntity)
    {
        float multiplier = 1f;
        if (!TryGetPlayersElixirs<ElixirActivateOnManaProduction>(in playerEntity, out var found, out var conditions))
            return multiplier;
        for (int i = 0; i < found.Length; i++)
            if (ElixirConditions.IsHour(conditions[i].dayNightMode))
                foreach (var item in found[i].ReadStatic<ElixirActivateConfigs>().configs ?? [])
                    if (item.config!.TryRead(out ElixirActionModifyManaProductionTime action))
                        multiplier *= action.manaProductionTimeMultiplier;
        return multiplier;
    }

    /// <summary>Stores the player's choice, even if it is no elixir.</summary>
    public void NotifyPlayerAttachedElixir(in Entity playerEntity, int elixirId)
    {
        playerEntity.Set(new PlayerElixir { elixirId = elixirId });
        playerEntity.Set(new PlayerAttachedElixir(), ComponentLifetime.NotifyAllSystems);
        onPlayerAttachedElixir?.Execute(in playerEntity);
    }

    /// <summary>Whether a unit is melee or ranged. Dead units count as ranged.</summary>
    public static DamageType GetDamageType(in Entity unitEntity) => unitEntity.IsAlive() && unitEntity.Has<IsUnitMelee>() ? DamageType.Melee : DamageType.Range;

    static ReadOnlySpan<Entity> GetElixirs(in Entity playerEntity)
    {
        if (!playerEntity.IsAlive())
            return [];
        ref readonly var root = ref playerEntity.Read<PlayerElixirsRoot>().entity;
        return root.IsAlive() ? root.ReadChildren() : [];
    }

    public struct ElixirConfig
    {
        public int elixirId;
        public DataConfig? dataConfig;
    }
}
