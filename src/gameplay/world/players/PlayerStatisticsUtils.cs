namespace Orrery.Gameplay;

/// <summary>Updates the players' statistics. Players without statistics, such as the neutral one, are ignored.</summary>
public static class PlayerStatisticsUtils
{
    public static void OnUnitCreated(in Entity player, int unitType)
    {
        if (unitType == UnitType.BuildingDestroyed || unitType == UnitType.MainBase || !Counts(in player))
            return;
        player.Get<PlayerStats>().unitsCreated.GetValue(ref StateMemory, unitType)++;
    }

    /// <summary>Called for units that an altar has revived. They are removed from the number of created units, since no card created them.</summary>
    public static void OnUnitRaised(in Entity player, int unitType)
    {
        if (Counts(in player))
            player.Get<PlayerStats>().unitsCreated.GetValue(ref StateMemory, unitType)--;
    }

    /// <summary>Counts fighters that players get from the map, since they can also lose them.</summary>
    public static void OnUnitGiven(in Entity unit, in Entity player)
    {
        if (!unit.Has<IsBuilding>() && Counts(in player))
            player.Get<PlayerStats>().fightersGiven++;
    }

    public static void OnManaLost(in Entity player, int mana)
    {
        if (mana > 0 && Counts(in player))
            player.Get<PlayerStats>().manaLost += mana;
    }

    /// <param name="damageAmount">Negative for healing. Rounded down to whole points.</param>
    public static void OnUnitDamage(in Entity player, int targetUnitType, int sourceUnitType, float damageAmount)
    {
        int points = (int)MathF.Floor(damageAmount);
        if (targetUnitType == UnitType.MainBase || sourceUnitType == UnitType.MainBase || points == 0 || !Counts(in player))
            return;
        ref var stats = ref player.Get<PlayerStats>();
        var key = new PlayerStats.UnitsInteraction { sourceUnitType = sourceUnitType, targetUnitType = targetUnitType };
        if (points > 0)
            stats.unitsDamage.GetValue(ref StateMemory, key) += points;
        else
            stats.unitsHeal.GetValue(ref StateMemory, key) -= points;
    }

    public static void OnUnitKill(in Entity player, int targetUnitType, int killerUnitType)
    {
        if (targetUnitType == UnitType.MainBase || killerUnitType == UnitType.MainBase || !Counts(in player))
            return;
        player
            .Get<PlayerStats>()
            .kills.Add(ref StateMemory, new PlayerStats.UnitsInteraction { sourceUnitType = killerUnitType, targetUnitType = targetUnitType });
    }

    public static void OnUnitLost(in Entity unit)
    {
        var owner = UnitUtils.GetOwner(in unit);
        if (!Counts(in owner))
            return;
        if (unit.Read<UnitTypeComponent>().unitType == UnitType.MainBase)
            owner.Get<PlayerStats>().hallTakenBy = unit.Has<LastHitter>() ? unit.Read<LastHitter>().unitType : PlayerStats.theSea;
        else if (!unit.Has<IsBuilding>())
            OnFighterLost(in unit, in owner);
    }

    static void OnFighterLost(in Entity unit, in Entity owner)
    {
        owner.Get<PlayerStats>().fightersLost++;
        if (unit.Has<LastHitter>() && unit.Read<LastHitter>().player is var victor && victor != owner && Counts(in victor))
            victor.Get<PlayerStats>().fightersDefeated++;
    }

    public static void OnBuildingComplete(in Entity player, int targetUnitType, int sourceUnitType, bool upgrade)
    {
        if (targetUnitType == UnitType.BuildingDestroyed || sourceUnitType == UnitType.BuildingDestroyed || !Counts(in player))
            return;
        ref var stats = ref player.Get<PlayerStats>();
        if (upgrade)
            stats.upgrades.Add(ref StateMemory, sourceUnitType);
        else
            stats.rebuilds.Add(ref StateMemory, new PlayerStats.UnitsInteraction { sourceUnitType = sourceUnitType, targetUnitType = targetUnitType });
    }

    public static void OnZoneCaptured(in Entity player, in Entity previousOwner, in Entity neutralPlayer)
    {
        if (!Counts(in player))
            return;
        ref var stats = ref player.Get<PlayerStats>();
        if (previousOwner == neutralPlayer)
            stats.capturedNeutralZones++;
        else
            stats.capturedEnemyZones++;
    }

    // Units may still die after the end of the match, but each client shows this for a different time.
    static bool Counts(in Entity player) => player.IsAlive() && player.Has<PlayerStats>() && !Worlds.current.GetState<OrreryState>().gameOver;

    static ref MemoryAllocator StateMemory => ref Worlds.current.currentState!.allocator;
}
