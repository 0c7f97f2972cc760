using Hollin;
using Loam.ECS.Collections.LowLevel;

namespace Loam.ECS.Tests.Sample;

sealed class SampleFeature : Feature
{
    public Filter units;
    public Filter players;

    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>();

    protected override void OnConstruct()
    {
        Filter.Create("Filter-Units").With<Health>().With<Owner>().Push(ref units);
        Filter.Create("Filter-Players").With<IsPlayer>().Push(ref players);
        AddSystem<ForgetDeadTargetSystem>();
        AddSystem<ReinforceSystem>();
        AddSystem<ApplyDamageSystem>();
        AddSystem<FindTargetSystem>();
        AddSystem<MoveToTargetSystem>();
        AddSystem<AttackSystem>();
        AddSystem<ShootSystem>();
        AddSystem<FlySystem>();
        AddSystem<AuraSystem>();
        AddSystem<HealSystem>();
        AddSystem<RetrainSystem>();
        AddSystem<RewardSystem>();
    }
}

/// <summary>Two players whose units fight without end: births, deaths, stuns, rage and lists in the state's memory.</summary>
static class SampleBattle
{
    public static void Begin(World world, int unitsPerPlayer = 30, int players = 2)
    {
        world.AddFeature(new SampleFeature());
        world.SetSharedData(new MatchRules { unitsPerPlayer = unitsPerPlayer });
        for (int i = 0; i < players; i++)
        {
            var player = new Entity($"Player {i}");
            player.Set<IsPlayer>().Set<Score>().Set(new Mana { value = 5f }).Set(new Title { text = $"Player {i}" });
            for (int n = 0; n < unitsPerPlayer / 2; n++)
                AddUnit(world, player, new float2(i * 10f, n));
        }
    }

    public static int Kills(World world)
    {
        var entities = new System.Collections.Generic.List<Entity>();
        world.ForEachEntity(entities);
        return entities.Sum(static entity => entity.Read<Score>().kills);
    }

    public static Entity AddUnit(World world, in Entity player, float2 place)
    {
        var unit = new Entity("Unit");
        unit.Set(new Owner { player = player });
        unit.Set(new Place { value = place });
        unit.Set(new Health { value = world.GetRandomRange(8, 12) });
        unit.Set(new Speed { value = 3f });
        unit.Set(
            new Attack
            {
                damage = 2f,
                range = 1.5f,
                period = 0.5f,
            }
        );
        unit.Set(new Trail { places = new MemArrayAllocator<float2>(ref world.GetState().allocator, Trail.length) });
        return unit;
    }
}
