using Hollin;
using Loam.ECS;

namespace Orrery.Console;

struct Heading : IStructComponent
{
    public float degrees;
    public float unitsPerSecond;
}

/// <summary>Some thousand fish that swim in circles, are hit by strikes and spawn again, as a test for views.</summary>
sealed class SwarmFeature : Feature
{
    public const float reach = 60f,
        strikeRadius = 15f;

    public int size = 3000;

    Filter fish;
    ViewId view;

    public RPCId strike { get; private set; }
    public int count => fish.Count;

    protected override void OnConstruct()
    {
        Filter.Create("Filter-Fish").With<Heading>().Push(ref fish);
        view = world.RegisterViewSource(
            new Tessform(
                "Fish",
                static prop =>
                {
                    prop.Add<MeshRenderer>(static renderer => renderer.mesh = Engine.current.drawing.meshes.box);
                    prop.Add<FishView>();
                }
            )
        );
        world.networkModule!.RegisterObject(this);
        strike = world.networkModule.RegisterRPC(Strike);
        AddSystem<SwimSystem>();
        AddSystem<HatchSystem>();
    }

    public void Hatch()
    {
        float2 position = new(world.GetRandomRange(-reach, reach), world.GetRandomRange(-reach, reach));
        var born = new Entity("Fish");
        born.Set(new Heading { degrees = world.GetRandomRange(0f, 360f), unitsPerSecond = world.GetRandomRange(0.5f, 3f) });
        born.SetLocalPosition(position.XZ());
        born.InstantiateView(view);
    }

    void Strike(float x, float z)
    {
        foreach (var entity in fish)
            if (math.distance(entity.Read<Position>().value, new float3(x, 0f, z)) < strikeRadius)
                entity.Destroy();
    }

    sealed class SwimSystem : SystemBase, ISystemFilter
    {
        public Filter CreateFilter() => Filter.Create("Filter-SwimSystem").With<Heading>().With<Position>().Push();

        public void AdvanceTick(in Entity entity, in float deltaTime)
        {
            ref var heading = ref entity.Get<Heading>();
            ref var position = ref entity.Get<Position>();
            heading.degrees += world.GetRandomRange(10f, 60f) * deltaTime;
            float radians = heading.degrees * math.degToRad;
            position.value += new float3(math.sin(radians), 0f, math.cos(radians)) * (heading.unitsPerSecond * deltaTime);
            entity.SetLocalRotation(quaternion.Euler(0f, heading.degrees, 0f));
        }
    }

    /// <summary>Slow enough to see where a strike was.</summary>
    sealed class HatchSystem : SystemBase, IAdvanceTick, IAdvanceTickStep
    {
        public Tick step => 4;

        public void AdvanceTick(in float deltaTime)
        {
            var swarm = world.GetFeature<SwarmFeature>()!;
            if (swarm.count < swarm.size)
                swarm.Hatch();
        }
    }

    sealed class FishView : ScenescriptView
    {
        protected override void OnInitialize() => prop.Get<MeshRenderer>()!.color = Color.Lerp(Color.Hex("2D6E8E"), Color.Hex("E8A13A"), entity.id % 16 / 15f);

        public override void ApplyState(float deltaTime, bool immediately)
        {
            transform.position = entity.GetPosition();
            transform.rotation = entity.GetRotation();
            transform.localScale = new float3(0.4f, 0.4f, 1.2f);
        }
    }
}
