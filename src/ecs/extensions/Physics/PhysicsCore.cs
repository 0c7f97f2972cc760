using Hollin;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Loam.ECS;

/// <summary>The bodies of one tick and what they touched.</summary>
sealed partial class PhysicsCore : INarrowPhaseFilter, IDisposable
{
    /// <summary>Longer steps let bodies fall through each other.</summary>
    const float longestStep = 1f / 60f;

    readonly Jitter2.World world = new()
    {
        SolveMode = SolveMode.Deterministic,
        AllowDeactivation = false,
        Gravity = JVector.Zero,
    };

    readonly Dictionary<Entity, RigidBody> bodies = [];

    /// <summary>Pairs in the order in which their bodies were added.</summary>
    public readonly List<(Entity, Entity)> collisions = [];

    /// <inheritdoc cref="collisions"/>
    public readonly List<(Entity, Entity)> triggers = [];

    public PhysicsCore()
    {
        world.NarrowPhaseFilter = this;
    }

    public void Dispose() => world.Dispose();

    public void Reset()
    {
        world.Clear();
        bodies.Clear();
        collisions.Clear();
        triggers.Clear();
    }

    public RigidBody? GetBody(in Entity entity) => bodies.GetValueOrDefault(entity);

    public void AddBody(in Entity entity, bool isStatic, in float3 gravity, float deltaTime)
    {
        var body = world.CreateRigidBody();
        body.Tag = entity;
        bodies.Add(entity, body);
        body.Position = entity.GetPosition().ToJVector();
        body.Orientation = entity.GetRotation().ToJQuaternion();
        var collider = entity.Read<PhysicsCollider>();
        body.Friction = collider.friction;
        if (MakeShape(collider) is { } shape)
            body.AddShape(shape, MassInertiaUpdateMode.Preserve);
        if (isStatic)
        {
            body.MotionType = MotionType.Static;
            return;
        }
        SetMass(body, entity);
        var velocity = entity.Read<PhysicsVelocity>();
        // The core adds forces only at the end of a step, and these bodies live for one.
        if (body.MotionType == MotionType.Dynamic)
            velocity.Linear += gravity * ((entity.TryRead(out PhysicsGravityFactor factor) ? factor.value : 1f) * deltaTime);
        body.Velocity = velocity.Linear.ToJVector();
        body.AngularVelocity = velocity.Angular.ToJVector();
        var damping = entity.Read<PhysicsDamping>();
        int substeps = SubstepsFor(deltaTime);
        body.Damping = (math.saturate(damping.Linear * deltaTime / substeps), math.saturate(damping.Angular * deltaTime / substeps));
    }

    public void Step(float deltaTime)
    {
        world.SubstepCount = SubstepsFor(deltaTime);
        world.Step(deltaTime, false);
        foreach (var (entity, body) in bodies)
        foreach (var contact in body.Contacts)
            if (contact.Body1 == body)
                AddPair(collisions, entity, (Entity)contact.Body2.Tag!);
        Sort(collisions);
        Sort(triggers);
    }

    /// <summary>Keeps triggers from pushing anything.</summary>
    bool INarrowPhaseFilter.Filter(
        RigidBodyShape shapeA,
        RigidBodyShape shapeB,
        ref JVector pointA,
        ref JVector pointB,
        ref JVector normal,
        ref float penetration
    )
    {
        var a = (Entity)shapeA.RigidBody!.Tag!;
        var b = (Entity)shapeB.RigidBody!.Tag!;
        if (!a.Read<PhysicsCollider>().isTrigger && !b.Read<PhysicsCollider>().isTrigger)
            return true;
        AddPair(triggers, a, b);
        return false;
    }

    static void SetMass(RigidBody body, in Entity entity)
    {
        var mass = entity.Read<PhysicsMass>();
        var inertia = mass.InverseInertia;
        body.SetMassInertia(JSymmetricMatrix.CreateScale(inertia.x, inertia.y, inertia.z), mass.InverseMass, true);
        if (entity.Read<PhysicsMassOverride>().IsKinematic)
            body.MotionType = MotionType.Kinematic;
    }

    static int SubstepsFor(float deltaTime) => Math.Max(1, (int)MathF.Ceiling(deltaTime / longestStep));

    static RigidBodyShape? MakeShape(in PhysicsCollider collider) =>
        collider.shape switch
        {
            ColliderShape.Box => new BoxShape(collider.size.x, collider.size.y, collider.size.z),
            ColliderShape.Sphere => new SphereShape(collider.size.x),
            ColliderShape.Capsule => new CapsuleShape(collider.size.x, collider.size.y),
            _ => null,
        };

    static void AddPair(List<(Entity, Entity)> pairs, in Entity a, in Entity b)
    {
        var pair = a.id < b.id ? (a, b) : (b, a);
        if (!pairs.Contains(pair))
            pairs.Add(pair);
    }

    static void Sort(List<(Entity, Entity)> pairs) =>
        pairs.Sort(static (a, b) => a.Item1.id != b.Item1.id ? a.Item1.id.CompareTo(b.Item1.id) : a.Item2.id.CompareTo(b.Item2.id));
}
