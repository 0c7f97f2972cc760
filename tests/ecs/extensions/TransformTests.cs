using CsCheck;
using Hollin;
using Xunit;

namespace Loam.ECS.Tests;

public sealed class TransformTests : IDisposable
{
    readonly TestWorld test = new();

    public void Dispose() => test.Dispose();

    Entity Make(float x = 0f, float degrees = 0f)
    {
        var entity = test.world.AddEntity();
        entity.SetLocalPosition(new float3(x, 0f, 0f));
        entity.SetLocalRotation(quaternion.Euler(0f, degrees, 0f));
        return entity;
    }

    static void AssertNear(float3 expected, float3 actual) => Assert.True(math.distance(expected, actual) < 1e-4f, $"{actual} in place of {expected}");

    [Fact]
    public void ChildrenFollowTheirParents()
    {
        var (root, arm, hand) = (Make(10f, 90f), Make(1f), Make(2f));
        root.SetLocalScale(new float3(2f, 2f, 2f));
        arm.SetParent(root, worldPositionStays: false);
        hand.SetParent(arm, worldPositionStays: false);
        // Turned by 90 degrees about y, +x becomes -z; the root's scale doubles the arm's offset and the hand's.
        AssertNear(new float3(10f, 0f, -6f), hand.GetPosition());
        Assert.True(hand.GetVersionInHierarchy() > hand.GetVersion());

        hand.SetPosition(new float3(3f, 4f, 5f));
        root.Set(new Scale { value = float3.one });
        hand.SetPosition(new float3(3f, 4f, 5f));
        AssertNear(new float3(3f, 4f, 5f), hand.GetPosition());
    }

    [Fact]
    public void AttachingKeepsThePlaceAndNeverMakesACircle() =>
        Gen.Select(Gen.Int[0, 5], Gen.Int[-1, 5])
            .Array[1, 40]
            .Sample(
                links =>
                {
                    var all = Enumerable.Range(0, 6).Select(i => Make(i, i * 35f)).ToArray();
                    foreach (var (child, parent) in links)
                    {
                        var before = all[child].GetPosition();
                        all[child].SetParent(parent < 0 ? Entity.Empty : all[parent]);
                        AssertNear(before, all[child].GetPosition());
                    }
                    foreach (var entity in all)
                    {
                        // No cycles, and parents and children list each other exactly once.
                        Assert.Equal(-1, all.AsSpan().IndexOf(entity) is var at && entity.FindInHierarchy(entity) ? at : -1);
                        if (entity.TryReadParent(out var parent))
                            Assert.Single(parent.ReadChildren().ToArray(), entity);
                    }
                    Assert.Equal(all.Count(e => e.TryReadParent(out _)), all.Sum(e => e.ReadChildren().Length));
                    foreach (var entity in all)
                        if (entity.IsAlive())
                            entity.Destroy();
                },
                iter: 100,
                threads: 1
            );

    [Fact]
    public void DescendantsGoWithTheirParent()
    {
        var (root, left, right, leaf) = (Make(), Make(), Make(), Make());
        left.SetParent(root);
        right.SetParent(root);
        leaf.SetParent(right);
        root.Destroy();
        Assert.Equal([false, false, false, false], new[] { root, left, right, leaf }.Select(e => e.IsAlive()));
    }

    [Fact]
    public void ACopyHasChildrenOfItsOwn()
    {
        var (root, child) = (Make(1f), Make(2f));
        child.SetParent(root, worldPositionStays: false);
        var copy = test.world.AddEntity();
        copy.CopyFrom(root, copyHierarchy: true);

        var copiedChild = Assert.Single(copy.ReadChildren().ToArray());
        Assert.NotEqual(child, copiedChild);
        AssertNear(new float3(3f, 0f, 0f), copiedChild.GetPosition());
        copy.Destroy();
        Assert.True(child.IsAlive());
        Assert.Equal([child], root.ReadChildren().ToArray());
    }

    [Fact]
    public void ADeadParentIsIgnored()
    {
        var (parent, child) = (Make(5f), Make(1f));
        child.SetParent(parent, worldPositionStays: false);
        test.world.RemoveEntity(parent, cleanUpHierarchy: false);
        AssertNear(new float3(1f, 0f, 0f), child.GetPosition());
        child.SetParent(Entity.Empty);
        Assert.False(child.Has<Container>());
    }

    [Fact]
    public void PlaneHasPlacesOfItsOwn()
    {
        var (root, arm, hand) = (Make(), Make(), Make());
        root.SetLocalRotation2D(10f);
        arm.SetLocalRotation2D(20f);
        hand.SetLocalRotation2D(30f);
        hand.SetLocalPosition2D(new float2(1f, 0f));
        arm.SetParent2D(root, worldPositionStays: false);
        hand.SetParent2D(arm, worldPositionStays: false);
        Assert.Equal(60f, hand.GetRotation2D());
        Assert.Equal(0.8660254f, hand.GetPosition2D().x, 5);
        hand.SetPosition2D(new float2(7f, 8f));
        Assert.True(math.distance(new float2(7f, 8f), hand.GetPosition2D()) < 1e-4f);
    }
}
