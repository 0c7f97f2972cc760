using Orrery.Gameplay;
using float3 = Hollin.float3;

namespace Orrery.Tests.Abilities;

/// <summary>Units for tests: 100 health, 10 damage a shot, and no actions of their own.</summary>
sealed class TestFighters(TestBattle battle)
{
    const int fiddler = 1101;

    static readonly DataConfig blow = new() { set = [new IsBullet()] };

    public Entity Player(int actorId) => battle.world.GetFeature<PlayersFeature>()!.GetPlayerEntityByActorId(actorId);

    public static IComponentBase With(params IComponentBase[] skill) =>
        new Orrery.Gameplay.UnitSkills { skills = [new() { config = new DataConfig { set = skill } }] };

    public Entity Spawn(int player, float3 at, params IComponentBase[] components) => Spawn(player, at, perks: [], components);

    /// <param name="perks">Those of the unit's card.</param>
    public Entity Spawn(int player, float3 at, int[] perks, params IComponentBase[] components)
    {
        var unit = Entity.Empty;
        var config = new DataConfig
        {
            set =
            [
                new UnitHealth { value = 100f },
                new UnitDamagable(),
                new UnitRadius { value = 1f },
                new UnitTypeComponent { unitType = fiddler, unitGroup = UnitGroupType.GroundUnit },
                new UnitMovementLayer { value = Layer.Ground },
                new UnitDamage
                {
                    items =
                    [
                        new()
                        {
                            attackChance = 1f,
                            damageFrom = 10f,
                            damageTo = 10f,
                        },
                    ],
                },
                .. components,
            ],
        };
        battle.InTick(() =>
        {
            unit = UnitUtils.Spawn(config, Player(player));
            unit.Set(new UnitSlot { slotId = GiveCard(Player(player), perks) });
            unit.SetPosition(at);
            unit.Set(new UnitAttackLayer { value = Layer.Ground | Layer.Air });
            unit.Set(new SpawnUnitEvent { unitType = fiddler }, ComponentLifetime.NotifyAllSystems);
        });
        // Skills are added in the next tick, and take effect in the one after.
        battle.Run(3);
        return unit;
    }

    static int GiveCard(Entity player, int[] perks)
    {
        ref var deck = ref player.Get<PlayerUnitsDeck>().deck;
        var card = deck[0];
        card.type = fiddler;
        card.perks = new StackArray10<int>(perks.Length);
        for (int i = 0; i < perks.Length; i++)
            card.perks[i] = perks[i];
        deck[0] = card;
        return card.slotId;
    }

    /// <summary>Lets one unit hit another, and waits for the damage.</summary>
    public void Hit(Entity from, Entity to, DataConfig? shot = null)
    {
        battle.InTick(() =>
        {
            var bullet = battle.world.AddEntity("Bullet");
            bullet.SetPosition(from.GetPosition());
            bullet.SetAs<UnitAttackLayer>(from);
            bullet.SetAs<UnitDamageRuntime>(from);
            BulletUtils.SpawnBullet(bullet, from.GetUnitRO(), UnitUtils.GetOwner(from), to.GetUnitRO(), shot ?? blow);
            from.Get<UnitStats>().attacksCount++;
        });
        battle.Run(5);
    }
}
