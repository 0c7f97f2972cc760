using CsCheck;
using Xunit;

namespace Loam.ECS.Tests;

public sealed class CopyableCollectionsTests
{
    [Fact]
    public void ACopiedListIsIndependentAndAllocatesOnlyOnce()
    {
        var source = new ListCopyable<int> { 1, 2, 3 };
        var copy = new ListCopyable<int>(0);
        copy.CopyFrom(source);
        source[0] = 9;
        source.Add(4);
        Assert.Equal([1, 2, 3], copy.ToArray());

        Allocations.AssertNone(() => copy.CopyFrom(source));
        Assert.Equal([9, 2, 3, 4], copy.ToArray());
    }

    [Fact]
    public void StackArrayIgnoresInvalidIndices()
    {
        var array = new StackArray10<int>(12)
        {
            [3] = 7,
            [10] = 8,
            [-1] = 9,
        };
        Assert.Equal((10, 7, 0, 0), (array.Length, array[3], array[10], array[-1]));
    }

    [Fact]
    public void PriorityQueueGivesTheBestFirst() =>
        Gen.Int[0, 20]
            .Array.Sample(priorities =>
            {
                using var queue = new PriorityQueueNative<int>(NativeKind.Temp, 4, isMinPriorityQueue: true);
                foreach (int priority in priorities)
                    queue.Enqueue(priority, priority);
                Assert.Equal(priorities.Order(), priorities.Select(_ => queue.Dequeue()));
                Assert.Equal(0, queue.Dequeue());
            });
}
