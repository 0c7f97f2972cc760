using Hollin;
using Xunit;

namespace Loam.ECS.Tests;

public sealed class PhysicsTests : IDisposable
{
    /// <summary>Counts the entities of one tick that tell of contacts.</summary>
    sealed class Watch : SystemBase, IAdvanceTickPost
    {
        public int collisions,
            triggers;

        public void AdvanceTickPost(in float deltaTime)
        {
            List<Entity> all = [];
            world.ForEachEntity(all);
            collisions += all.Count(e => world.HasOneShot<PhysicsEventOnCollision>(e));
            triggers += all.Count(e => world.HasOneShot<PhysicsEventOnTrigger>(e));
        }
    }

    readonly Watch watch = new();
    readonly TestWorld test;
    readonly HollinPhysicsFeature feature = new() { sendCollisionEvents = true, sendTriggerEvents = true };

    public PhysicsTests()
    {
        test = new TestWorld(() => watch);
        test.world.SetTickTime(0.033f);
        test.world.AddFeature(feature);
    }

    public void Dispose() => test.Dispose();

    Entity Add(float3 position, ColliderShape shape, float3 size, bool isTrigger = false)
    {
        var entity = test.world.AddEntity();
        entity.SetPosition(position);
        entity.Set(
            new PhysicsCollider
            {
                shape = shape,
                size = size,
                friction = 0.5f,
                isTrigger = isTrigger,
            }
        );
        return entity;
    }

    Entity AddBall(float3 position, bool isTrigger = false)
    {
        var ball = Add(position, ColliderShape.Sphere, new float3(0.5f, 0f, 0f), isTrigger);
        ball.Set(PhysicsMass.CreateDynamic(ball.Read<PhysicsCollider>(), 2f));
        return ball;
    }

    void AddFloor() => Add(new float3(0f, -0.5f, 0f), ColliderShape.Box, new float3(20f, 1f, 20f)).Set<IsPhysicsStatic>();

    [Fact]
    public void BodiesFallAndComeToRest()
    {
        AddFloor();
        var ball = AddBall(new float3(0f, 5f, 0f));
        var held = AddBall(new float3(3f, 5f, 0f)).Set(new PhysicsConstrains { position = float3.one });
        test.Run(10);
        // A third of a second: about half of 9.8 times its square.
        Assert.InRange(ball.GetPosition().y, 4.35f, 4.55f);
        test.Run(90);
        Assert.Equal(0.5f, ball.GetPosition().y, 1);
        Assert.True(ball.Read<PhysicsVelocity>().Linear.length < 0.1f);
        Assert.Equal(5f, held.GetPosition().y);
        Assert.Equal((true, 0), (watch.collisions > 10, watch.triggers));
    }

    [Fact]
    public void TriggersTellAndLetThrough()
    {
        Add(new float3(0f, 2f, 0f), ColliderShape.Box, new float3(4f, 1f, 4f), isTrigger: true).Set<IsPhysicsStatic>();
        var ball = AddBall(new float3(0f, 3.2f, 0f));
        test.Run(60);
        Assert.True(ball.GetPosition().y < 0f);
        Assert.Equal((0, true), (watch.collisions, watch.triggers > 3));
    }

    [Theory]
    [InlineData(JointType.BallAndSocket)]
    [InlineData(JointType.Fixed)]
    [InlineData(JointType.Hinge)]
    [InlineData(JointType.LimitedDistance)]
    public void JointsHold(JointType type)
    {
        var ball = AddBall(new float3(1f, 0f, 0f));
        test.world.AddEntity()
            .Set(new PhysicsConstrainedBodyPair { EntityA = Entity.Empty, EntityB = ball })
            .Set(
                new PhysicsJoint
                {
                    type = type,
                    bodyAFromJoint = new BodyFrame { axis = new float3(0f, 0f, 1f) },
                    bodyBFromJoint = new BodyFrame
                    {
                        position = type == JointType.LimitedDistance ? float3.zero : new float3(-1f, 0f, 0f),
                        axis = new float3(0f, 0f, 1f),
                    },
                    rotation = quaternion.identity,
                    maxDistance = 1f,
                }
            );
        test.Run(30);
        Assert.Equal(1f, ball.GetPosition().length, 1);
        Assert.Equal(type == JointType.Fixed, MathF.Abs(ball.GetPosition().y) < 0.1f);
    }

    [Fact]
    public void ARollbackEndsAlike()
    {
        AddFloor();
        for (int i = 0; i < 12; i++)
            AddBall(new float3(i % 3 * 0.4f, 1f + i * 0.8f, i % 2 * 0.3f));
        test.world.SaveResetState<State>();
        test.Run(60);
        var straight = Places();
        for (int back = 0; back < 3; back++)
        {
            var kept = new State();
            kept.CopyFrom(test.world.resetState!);
            test.world.currentState!.CopyFrom(kept);
            kept.OnRecycle();
            test.Run(60);
            Assert.Equal(straight, Places());
        }

        float3[] Places()
        {
            List<Entity> all = [];
            test.world.ForEachEntity(all);
            return [.. all.Select(e => e.GetPosition())];
        }
    }
}
