using Hollin;
using Loam.ECS;
using Loam.ECS.Essentials;
using Loam.ECS.Network;
using Loam.ECS.StatesHistory;
using Loam.ECS.Transform;
using Orrery.Console;

namespace Orrery.Tests.Experiments;

/// <summary>
/// Thousands of entities drift about and vanish. Click to destroy those around the mouse; hold Backspace to go back in time:
/// the very same ones are there again, where they were.
/// </summary>
public sealed class RewindTest : Scenescript
{
    const float tickSeconds = 0.033f;

    /// <summary>Half the sides of the field.</summary>
    internal static readonly float2 field = new(190f, 100f);

    sealed class History : StatesHistoryModule<State>
    {
        public override uint GetQueueCapacity() => 60;
        public override uint GetTicksPerState() => 10;
    }

    public int crowd { get; set; } = 3000;

    /// <summary>Units around a click in which everything is destroyed.</summary>
    public float blastRadius { get; set; } = 25f;

    World? world;
    CrowdFeature feature = null!;
    Camera camera = null!;

    public static void Fill(Scene scene) => new Sceneprop("Rewind").Add<RewindTest>();

    protected override void OnCreated() => camera = TestCamera.LookDown(halfHeight: 100f);

    protected override void OnEnabled()
    {
        WorldUtilities.CreateWorld(ref world, tickSeconds, seed: 1);
        world.SetState(new State());
        world.TryInitializeDefaults();
        world.AddModule<History>();
        world.AddModule<NetworkModule>();
        world.AddFeature(feature = new CrowdFeature { crowd = crowd });
        world.AddFeature(new DestroyFeature());
        world.SaveResetState<State>();
    }

    protected override void OnDisabled() => WorldUtilities.ReleaseWorld(ref world);

    protected override void OnUpdate(float delta)
    {
        var input = Engine.current.input;
        if (input.IsHeld(Key.Backspace))
        {
            GoBack(ticks: 3);
            return;
        }
        if (input.MouseDown(0) && camera.ScreenToRay(input.mousePosition).HitsLevel(0f, out var point))
            feature.Blast(point, blastRadius);
        world!.PreUpdate(delta);
        world.Update(delta);
        world.LateUpdate(delta);
    }

    /// <summary>Clicks that lie ahead then happen once more.</summary>
    public void GoBack(int ticks)
    {
        Tick target = Math.Max(2, world!.GetCurrentTick().v - ticks);
        ((ViewsModule)world.entityViews!).ImmediatelyUpdateToTick(target - 1);
        world.RewindTo(target, doVisualUpdate: true);
    }
}

public struct Drift : IStructComponent
{
    public float3 velocity;
}

sealed class CrowdFeature : Feature
{
    public int crowd;

    Filter all;
    RPCId blast;

    public Filter drifters => all;
    public ViewId view { get; private set; }

    public void Blast(float3 center, float radius) => world.networkModule!.RPC(this, blast, center, radius);

    protected override void OnConstruct()
    {
        view = world.RegisterViewSource(new Tessform("drifter", static prop =>
        {
            prop.localScale = new float3(1.6f);
            prop.Add<MeshRenderer>(static r => r.mesh = Engine.current.drawing.meshes.box);
            prop.Add<DrifterView>(static view => view.defaultParameters = new() { useCache = true });
        }));
        Filter.Create("CrowdFeature-Drifters").With<Drift>().Push(ref all);
        world.networkModule!.RegisterObject(this);
        blast = world.networkModule.RegisterRPC(DestroyAround);
        AddSystem<SpawnDriftersSystem>();
        AddSystem<DriftSystem>();
    }

    void DestroyAround(float3 center, float radius)
    {
        foreach (var entity in drifters)
            if (math.distancesq(entity.GetPosition(), center) < radius * radius)
                entity.Destroy();
    }
}

sealed class SpawnDriftersSystem : SystemBase, IAdvanceTick
{
    CrowdFeature feature = null!;

    public override void OnConstruct() => this.GetFeature(out feature);

    public void AdvanceTick(in float deltaTime)
    {
        for (int missing = Math.Min(feature.crowd - feature.drifters.Count, 1 + feature.crowd / 60); missing > 0; missing--)
        {
            var entity = world.AddEntity("Drifter");
            entity.SetLocalPosition(new float3(world.GetRandomRange(-1f, 1f) * RewindTest.field.x, 0f, world.GetRandomRange(-1f, 1f) * RewindTest.field.y));
            entity.Set(new Drift { velocity = new float3(world.GetRandomRange(-20f, 20f), 0f, world.GetRandomRange(-20f, 20f)) });
            entity.SetDestroy(lifetime: world.GetRandomRange(4f, 20f));
            entity.InstantiateView(feature.view);
        }
    }
}

sealed class DriftSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-DriftSystem").With<Drift>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        ref var position = ref entity.Get<Position>().value;
        var velocity = entity.Read<Drift>().velocity;
        position += velocity * deltaTime;
        var turned = new float3(Inward(position.x, velocity.x, RewindTest.field.x), 0f, Inward(position.z, velocity.z, RewindTest.field.y));
        if (turned != velocity)
            entity.Get<Drift>().velocity = turned;
    }

    static float Inward(float position, float speed, float edge) => math.abs(position) > edge ? -math.sign(position) * math.abs(speed) : speed;
}

sealed class DrifterView : ScenescriptView
{
    static readonly Color[] colors = [Color.Hex("2E8BFF"), Color.Hex("DC3A30"), Color.Hex("FFC25E"), Color.Hex("3E8F45")];

    protected override void OnInitialize() => prop.Get<MeshRenderer>()!.color = colors[entity.id % colors.Length];
    public override void ApplyState(float deltaTime, bool immediately) => transform.position = entity.GetPosition();
}
