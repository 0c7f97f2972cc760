using Loam.ECS;
using Orrery.Gameplay;
using Orrery.Testing;
using float3 = Hollin.float3;

namespace Orrery.Tests.Abilities;

/// <summary>One fighter alone on the whole field, for checks that need more room than a <see cref="Trial"/>.</summary>
sealed class Stage : IDisposable
{
    const int fiddler = 1101;

    // Out of sight of the fighter's side.
    static readonly float3 afar = new(-130f, 0f, -60f);

    static readonly DataConfig splash = new() { set = [new IsBullet(), new BulletSplashDamage { range = 6f }] };

    readonly TestBattle battle;
    readonly TestFighters others;
    readonly int type;
    readonly List<Entity> all = [];
    readonly Entity fighter;

    public Stage(TestBattle battle, int type)
    {
        (this.battle, this.type, others) = (battle, type, new TestFighters(battle));
        fighter = Spawn(type, player: 1, float3.zero);
    }

    public void Dispose()
    {
        battle.InTick(() =>
        {
            foreach (var unit in all)
                if (unit.IsAlive())
                    unit.Destroy();
        });
        battle.Run(2);
    }

    /// <summary>Whether it reaches a target in this time.</summary>
    public bool IsThereIn(float seconds, float distance)
    {
        var foe = Spawn(fiddler, player: 2, new float3(distance, 0f, 0f));
        battle.InTick(() =>
        {
            foe.Remove<UnitCanMove>();
            // On foot it would take ten times as long.
            fighter.Get<Speed>().value = 1f;
        });
        battle.Run(5);
        battle.InTick(() => fighter.Set(new ManualAttackTarget { entity = foe, lastKnownPosition = foe.GetPosition() }));
        Send(foe.GetPosition());
        battle.Run((int)(seconds / TestBattle.tick));
        return AttackUnitUtils.IsTargetInRange(fighter, foe, rangeFactor: 1f) && fighter.Has<IsActiveForPlayerCommands>();
    }

    public bool SeesOnlyTheWoundedAfar()
    {
        var foe = Spawn(fiddler, player: 2, afar);
        bool seesTheWhole = Sees(foe);
        battle.InTick(() => foe.Get<UnitHealthRuntime>().value = UnitUtils.GetMaxHealth(foe) * 0.3f);
        battle.Run(3);
        return !seesTheWhole && Sees(foe);
    }

    public bool SeesIntoMist()
    {
        var place = new float3(14f, 0f, 0f);
        battle.InTick(() =>
        {
            var mist = battle.world.AddEntity("MistZone");
            mist.Set(new IsMistZone());
            mist.Set(new MistZoneMapData { mistBounds = [new Hollin.Bounds(place, new float3(6f, 40f, 6f))] });
            all.Add(mist);
        });
        return Sees(Spawn(fiddler, player: 2, place));
    }

    /// <summary>How many of these enemies its first attack hits.</summary>
    public int CountHit(int of)
    {
        battle.InTick(() => fighter.Remove<UnitCanAttack>());
        var foes = Enumerable.Range(0, of).Select(i => Add(others.Spawn(2, new float3(4f, 0f, 4f * i - 2f * of)))).ToArray();
        WaitForFirstHit(foes);
        // The other shots of the same throw have farther to fly.
        battle.Run(15);
        return foes.Count(static foe => UnitUtils.GetHealth(foe) < 100f);
    }

    /// <summary>Whether its target can't be healed for some seconds, and takes more damage from others.</summary>
    public bool KeepsWoundsOpen()
    {
        var foe = Add(others.Spawn(2, new float3(6f, 0f, 0f)));
        WaitForFirstHit(foe);
        battle.InTick(() => fighter.Destroy());
        bool isOpen = Change(1000f) > 1040f && Change(-1000f) <= 0f;
        battle.Run(300);
        return isOpen && Change(-1000f) >= 1000f;

        // Health that damage or healing changes.
        float Change(float damage)
        {
            float before = 0f;
            battle.InTick(() =>
            {
                foe.Get<UnitHealthMaxRuntime>().value = 20_000f;
                before = foe.Get<UnitHealthRuntime>().value = 10_000f;
                foe.Set(new Damage { regular = damage });
            });
            battle.Run(1);
            return MathF.Abs(before - UnitUtils.GetHealth(foe));
        }
    }

    void WaitForFirstHit(params Entity[] foes)
    {
        battle.InTick(() => fighter.Set(new UnitCanAttack()));
        for (int i = 0; i < 150 && !Array.Exists(foes, static foe => UnitUtils.GetHealth(foe) < 100f); i++)
            battle.Run(1);
    }

    /// <summary>Whether a neighbour takes less splash damage, and hits harder the more units stand there.</summary>
    public bool ShieldsAndStrengthensWhoStandsNear()
    {
        var (friend, foe) = (Add(others.Spawn(1, new float3(3f, 0f, 0f))), Add(others.Spawn(2, new float3(0f, 0f, 8f))));
        float usual = Lost(foe, by: friend);
        for (int i = 0; i < 5; i++)
            Add(others.Spawn(1, new float3(-3f, 0f, i * 3f)));
        return Lost(friend, by: foe, splash) < Lost(friend, by: foe) && Lost(foe, by: friend) > usual;
    }

    /// <summary>Whether it hits enemies that it flies over, and leaves after its last strike.</summary>
    public bool StrikesInFlightAndGoesHome()
    {
        var foe = Add(others.Spawn(2, new float3(15f, 0f, 0f)));
        Send(new float3(40f, 0f, 0f));
        for (int i = 0; i < 200 && fighter.GetPosition().x < 35f; i++)
            battle.Run(1);
        bool hasFlownOn = fighter.GetPosition().x >= 35f && UnitUtils.GetHealth(foe) < 100f;
        battle.InTick(() => fighter.Set(new AutoDestroyOnAttackCounter { value = fighter.Read<AutoDestroyOnAttack>().value - 1 }));
        Send(float3.zero);
        for (int i = 0; i < 200 && fighter.IsAlive(); i++)
            battle.Run(1);
        return hasFlownOn && !fighter.IsAlive();
    }

    /// <summary>Whether it can only be called while its side has the building.</summary>
    public bool Needs(int building, int level = 1)
    {
        Build(building, player: 2, level);
        Build(building, player: 1, level - 1);
        bool comesWithout = CanBeCalled();
        Build(building, player: 1, level);
        return !comesWithout && CanBeCalled();
    }

    public bool GrowsWithEach(int building)
    {
        float before = UnitUtils.GetMaxHealth(fighter);
        Build(building, player: 1, level: 1);
        return UnitUtils.GetMaxHealth(fighter) > before;
    }

    bool CanBeCalled() =>
        PlayerUtils.CanBuild(
            others.Player(1),
            battle.world.GetFeature<UnitsFeature>()!.GetDataConfigHeader(type)!.Read<UnitData>().value.Load(this).Read<UnitBuildRestrictions>(),
            battle.world.GetFeature<UnitsFeature>()!.allBuildings,
            checkCooldown: false,
            out _
        );

    void Build(int building, int player, int level)
    {
        if (level > 0)
            Spawn(building, player, new float3(all.Count * 12f, 0f, player * 20f)).Get<UnitUpgradeLevel>().value = level;
        battle.Run(2);
    }

    float Lost(Entity unit, Entity by, DataConfig? shot = null)
    {
        float before = UnitUtils.GetHealth(unit);
        others.Hit(by, unit, shot);
        return before - UnitUtils.GetHealth(unit);
    }

    bool Sees(Entity unit) => FogOfWarFeature.IsVisibleToPlayer(unit, others.Player(1));

    void Send(float3 place) =>
        battle.InTick(() =>
            UnitMovementUtils.CalculatePath(fighter, place, pathTimer: 0f, stopUnit: false, isManualCommand: true, stopUnitHold: false, maxDistance: 1f)
        );

    Entity Spawn(int type, int player, float3 place)
    {
        var unit = Entity.Empty;
        battle.InTick(() => unit = ArmyCommander.Spawn(type, player, place));
        battle.Run(3);
        return Add(unit);
    }

    Entity Add(Entity unit)
    {
        all.Add(unit);
        return unit;
    }
}
