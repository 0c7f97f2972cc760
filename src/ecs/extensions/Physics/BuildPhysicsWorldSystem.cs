using Hollin;
using Jitter2.Dynamics;

namespace Loam.ECS;

/// <summary>
/// Builds the bodies anew from their components in each tick, moves them and writes them back. Nothing is kept between
/// ticks, or a rollback would end elsewhere.
/// </summary>
public sealed class BuildPhysicsWorldSystem : SystemBase, IAdvanceTick
{
    HollinPhysicsFeature feature = null!;
    PhysicsCore core = null!;
    Filter staticBodies,
        dynamicBodies,
        joints;

    public override void OnConstruct()
    {
        this.GetFeature(out feature);
        core = new PhysicsCore();
        staticBodies = Filter.Create("Filter-PhysicsStatic").With<IsPhysicsStatic>().Push();
        dynamicBodies = Filter.Create("Filter-PhysicsDynamic").With<PhysicsMass>().Without<IsPhysicsStatic>().Push();
        joints = Filter.Create("Filter-PhysicsJoints").With<PhysicsJoint>().With<PhysicsConstrainedBodyPair>().Push();
    }

    public override void OnDeconstruct() => core.Dispose();

    public void AdvanceTick(in float deltaTime)
    {
        core.Reset();
        foreach (var entity in dynamicBodies)
            core.AddBody(entity, isStatic: false, feature.gravity, deltaTime);
        foreach (var entity in staticBodies)
            core.AddBody(entity, isStatic: true, feature.gravity, deltaTime);
        foreach (var entity in joints)
            core.AddJoint(entity);
        core.Step(deltaTime);
        foreach (var entity in dynamicBodies)
            Apply(entity, core.GetBody(entity)!);
        SendEvents();
    }

    static void Apply(in Entity entity, RigidBody body)
    {
        float3 linear = body.Velocity.ToFloat3();
        float3 angular = body.AngularVelocity.ToFloat3();
        float3 position = body.Position.ToFloat3();
        quaternion rotation = body.Orientation.ToQuaternion();
        if (entity.Has<PhysicsConstrains>())
        {
            var held = entity.Read<PhysicsConstrains>();
            linear -= held.position * linear;
            angular -= held.rotation * angular;
            position += held.position * (entity.GetPosition() - position);
            if (held.rotation != float3.zero)
            {
                var angles = rotation.eulerAngles;
                rotation = quaternion.Euler(angles + held.rotation * (entity.GetRotation().eulerAngles - angles));
            }
        }
        entity.Set(new PhysicsVelocity { Linear = linear, Angular = angular });
        entity.SetPosition(position);
        entity.SetRotation(rotation);
    }

    void SendEvents()
    {
        if (feature.sendCollisionEvents)
            foreach (var (a, b) in core.collisions)
                world.AddEntity("", EntityFlag.OneShot).SetOneShot(new PhysicsEventOnCollision { entityA = a, entityB = b });
        if (feature.sendTriggerEvents)
            foreach (var (a, b) in core.triggers)
                world.AddEntity("", EntityFlag.OneShot).SetOneShot(new PhysicsEventOnTrigger { entityA = a, entityB = b });
    }
}
