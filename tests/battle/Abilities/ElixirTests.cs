using Orrery.Gameplay;
using Orrery.Testing;
using float3 = Hollin.float3;

namespace Orrery.Tests.Abilities;

public sealed class ElixirTests : IDisposable
{
    const int fiddler = 1101;

    readonly TestBattle battle = TestBattle.StartOnOpenGround();
    readonly TestFighters fighters;

    public ElixirTests()
    {
        fighters = new TestFighters(battle);
        // Battles without a choice begin with no elixir.
        while (!fighters.Player(1).Has<PlayerElixir>())
            battle.Run(1);
    }

    public void Dispose() => battle.Dispose();

    [Fact]
    public void OnlyTheFirstChoiceCounts()
    {
        Write(new ElixirActivateOnPlayerSpawn(), new ElixirActionModifyZoneCatchTime { catchTimeMultiplier = 0.5f });
        var player = fighters.Player(1);
        Assert.False(player.Has<PlayerElixirsRoot>());
        battle.InTick(() => player.Remove<PlayerElixir>());
        for (int i = 0; i < 3; i++)
        {
            battle.world.GetFeature<PlayersFeature>()!.SelectElixir(1);
            battle.Run(10);
        }
        Assert.Equal((1, 0.5f), (player.Read<PlayerElixir>().elixirId, player.Read<ZoneCatchTimeModifier>().timeMultiplier));
        Assert.False(fighters.Player(2).Has<PlayerElixir>());
    }

    /// <summary>With the game's own elixir.</summary>
    [Fact]
    public void AStrongSpringSpeedsUpManaAtAllHours()
    {
        var player = fighters.Player(1);
        var hall = fighters.Spawn(1, float3.zero, new IsBuilding(), new AddMaxMana { value = 500 }, new ManaProduction { time = 1f, value = 1 });
        Assert.InRange(PaidIn(ticks: 1860), 60, 62);
        Drink();
        foreach (var hour in (DayNightMode[])[DayNightMode.Day, DayNightMode.Sunset, DayNightMode.Night, DayNightMode.Sunrise])
        {
            battle.InTick(() => battle.world.GetSharedData<DayNight>().mode = hour);
            Assert.InRange(PaidIn(ticks: 1860), 63, 66);
            Assert.Equal(0.97f, ElixirsFeature.GetManaProductionTimeMultiplier(player));
        }

        int PaidIn(int ticks)
        {
            int before = player.Read<PlayerMana>().value;
            battle.Run(ticks);
            return player.Read<PlayerMana>().value - before;
        }
    }

    /// <summary>With the game's own elixirs.</summary>
    [Fact]
    public void AYardSoupShortensCooldownsAtAllHours()
    {
        Drink(4);
        var yard = fighters.Spawn(1, float3.zero, new IsBuilding());
        foreach (var hour in (DayNightMode[])[DayNightMode.Day, DayNightMode.Sunset, DayNightMode.Night, DayNightMode.Sunrise])
        {
            battle.InTick(() =>
            {
                battle.world.GetSharedData<DayNight>().mode = hour;
                yard.Set(new BuildingProductionCooldown { value = 20f, time = 20f });
                battle.world.AddEntity("rest").Set(new BuildingProductionStarted { productionEntity = yard }, ComponentLifetime.NotifyAllSystems);
            });
            battle.Run(3);
            Assert.Equal(17f, yard.Read<BuildingProductionCooldown>().time);
        }
    }

    [Fact]
    public void DriftwoodMakesBuildingsCheaper()
    {
        var yard = battle.world.GetFeature<UnitsFeature>()!.GetDataConfigHeader(1003)!;
        var player = fighters.Player(1);
        int before = PlayerUtils.GetBuildingCardCost(player, yard);
        Drink(7);
        Assert.Equal(before - 1, PlayerUtils.GetBuildingCardCost(player, yard));
        battle.InTick(() => player.Set(new PlayerMana { value = before - 1 }));
        Assert.True(PlayerUtils.HasManaForBuilding(player, yard));
    }

    [Fact]
    public void AReefBalmHealsUnitsOutOfCombat()
    {
        Drink(5);
        var (own, foe) = (fighters.Spawn(1, float3.zero), fighters.Spawn(2, new float3(3f, 0f, 0f)));
        battle.InTick(() => own.Set(new SpawnUnitEvent { unitType = fiddler }, ComponentLifetime.NotifyAllSystems));
        for (int i = 0; i < 3; i++)
            fighters.Hit(foe, own);
        float hurt = UnitUtils.GetHealth(own);
        battle.Run(120);
        Assert.Equal(hurt, UnitUtils.GetHealth(own));
        battle.Run(200);
        Assert.InRange(UnitUtils.GetHealth(own) - hurt, 6f, 14f);
    }

    [Fact]
    public void AReefBalmAlsoRestoresTheHealthThatABeaconAdds()
    {
        const int beacon = 1012;
        Drink(5);
        var unit = Entity.Empty;
        battle.InTick(() =>
        {
            ArmyCommander.Spawn(beacon, player: 1, new float3(20f, 0f, 0f));
            unit = ArmyCommander.Spawn(fiddler, player: 1, float3.zero);
        });
        battle.Run(5);
        battle.InTick(() => unit.Get<UnitHealthRuntime>().value -= 5f);
        battle.Run(100);
        Assert.Equal(UnitUtils.GetMaxHealth(unit), UnitUtils.GetHealth(unit));
        Assert.Equal(unit.Read<UnitArmorMaxRuntime>().value, unit.Read<UnitArmorRuntime>().value);
    }

    /// <summary>With the game's own elixirs: one for fighters, one for buildings.</summary>
    [Fact]
    public void InitialBuildingsAreOnlyHealedAfterNewWork()
    {
        var (fighter, hall) = (fighters.Spawn(1, float3.zero), fighters.Spawn(1, new float3(20f, 0f, 0f), new IsBuilding()));
        battle.InTick(() =>
        {
            fighter.Set(new IsInitialUnit());
            hall.Set(new IsInitialUnit());
        });
        Drink(5);
        Assert.Equal((true, false), (fighter.Has<PeriodicalHealthImpact>(), hall.Has<PeriodicalHealthImpact>()));
        Drink(9);
        Assert.False(hall.Has<PeriodicalHealthImpact>());
        battle.InTick(() => hall.Set(new BuildingWorkBegun(), ComponentLifetime.NotifyAllSystems));
        battle.Run(3);
        Assert.True(hall.Has<PeriodicalHealthImpact>());
    }

    [Theory]
    [InlineData(1, 89f)]
    [InlineData(2, 90f)]
    public void AHomeBrineHelpsOnOwnGroundOnly(int zoneOwner, float health)
    {
        Drink(6);
        battle.InTick(() =>
        {
            var zone = battle.world.AddEntity("Zone");
            zone.Set(new IsZone());
            zone.Set(new ZoneMapData { zoneBounds = [new Hollin.Bounds(float3.zero, new float3(20f, 20f, 20f))] });
            UnitUtils.SetOwner(zone, fighters.Player(zoneOwner), sendEvent: false);
        });
        var (own, foe) = (fighters.Spawn(1, float3.zero), fighters.Spawn(2, new float3(3f, 0f, 0f)));
        fighters.Hit(own, foe);
        Assert.Equal(health, UnitUtils.GetHealth(foe));
    }

    [Theory]
    [InlineData(DamageFilterType.None, 0f, Layer.Ground, 80f)]
    [InlineData(DamageFilterType.GreaterThan, 10f, Layer.Ground, 90f)]
    [InlineData(DamageFilterType.LowerThan, 11f, Layer.Ground | Layer.Air, 80f)]
    [InlineData(DamageFilterType.None, 0f, Layer.Air, 90f)]
    public void OnlyThePlayersOwnFightersDealMoreDamage(DamageFilterType filter, float damage, Layer layer, float health)
    {
        var shots = new ElixirShotFilter
        {
            sourceUnitPlayableType = UnitPlayableType.Unit,
            targetUnitPlayableType = UnitPlayableType.Unit,
            targetUnitDamageType = DamageType.Range,
            targetUnitLayer = layer,
            damageFilterType = filter,
            damageFilterValue = damage,
        };
        Write(new ElixirActivateOnDamageHit { shot = shots }, new ElixirActionModifyTriggerEntityDamage { damageMultiplier = 2f });
        Drink();
        var (own, foe) = (fighters.Spawn(1, float3.zero), fighters.Spawn(2, new float3(3f, 0f, 0f)));
        fighters.Hit(own, foe);
        fighters.Hit(foe, own);
        Assert.Equal((90f, health), (UnitUtils.GetHealth(own), UnitUtils.GetHealth(foe)));
    }

    [Fact]
    public void BuildTimeIsShortenedOnlyOnce()
    {
        Write(
            new ElixirActivateOnBuildingSpawn(),
            new ElixirActionModifyBuildingBuildTime { buildType = ElixirBuildingBuildType.Build, buildTimeMultiplier = 0.5f }
        );
        Drink();
        var yard = fighters.Spawn(1, float3.zero, new IsBuilding());
        battle.InTick(() =>
        {
            yard.Set(new BuildingUpgradeInProgress { time = 20f, timer = 20f });
            yard.Set(new BuildingWorkBegun(), ComponentLifetime.NotifyAllSystems);
        });
        battle.Run(3);
        battle.InTick(() => yard.Set(new SpawnUnitEvent { unitType = fiddler, checkUnitSlot = true }, ComponentLifetime.NotifyAllSystems));
        battle.Run(3);
        Assert.Equal(10f, yard.Read<BuildingUpgradeInProgress>().time);
    }

    void Write(IComponentBase condition, IStructComponent action) =>
        battle.world.GetFeature<ElixirsFeature>()!.elixirs = [
            new()
            {
                elixirId = 1,
                dataConfig = new DataConfig
                {
                    set = [condition, new ElixirActivateConfigs { configs = [new() { config = new DataConfig { set = [action] } }] }],
                },
            },
        ];

    void Drink(int elixir = 1)
    {
        battle.InTick(() => fighters.Player(1).Remove<PlayerElixir>());
        battle.world.GetFeature<PlayersFeature>()!.SelectElixir(elixir);
        battle.Run(10);
    }
}
