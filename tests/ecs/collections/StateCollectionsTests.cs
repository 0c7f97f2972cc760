namespace Loam.ECS.Tests;

using Loam.ECS.Collections.LowLevel;
using Xunit;

/// <summary>Collections inside components, as battle code writes them.</summary>
public sealed class StateCollectionsTests
{
    struct Route : IComponentDisposable<Route>
    {
        public List<int> steps;
        public Dictionary<int, int> visits;

        public void OnDispose(ref MemoryAllocator allocator)
        {
            steps.Dispose(ref allocator);
            visits.Dispose(ref allocator);
        }

        public void ReplaceWith(ref MemoryAllocator allocator, in Route other)
        {
            steps.ReplaceWith(ref allocator, in other.steps);
            visits.ReplaceWith(ref allocator, in other.visits);
        }

        public void CopyFrom(ref MemoryAllocator allocator, in Route other)
        {
            steps.CopyFrom(ref allocator, in other.steps);
            visits.CopyFrom(ref allocator, in other.visits);
        }
    }

    [Fact]
    public void RoutesFollowRollbacksAndLeaveNoMemoryBehind()
    {
        using var test = new TestWorld(() =>
            new Do(static world =>
            {
                ref var allocator = ref world.currentState!.allocator;
                int tick = world.GetCurrentTick();
                var entity = world.AddEntity();
                ref var route = ref entity.Get<Route>();
                for (int i = 0; i < 20; i++)
                {
                    route.steps.Add(ref allocator, tick * i);
                    route.visits.GetValue(ref allocator, i % 7)++;
                }
                int sum = 0;
                foreach (int step in route.steps)
                    sum += step;
                foreach (ref var entry in route.visits)
                    sum += entry.value;
                Assert.Equal(190 * tick + 20, sum);
                world.AddEntity().CopyFrom(entity);
                if (tick % 4 != 3)
                    return;
                System.Collections.Generic.List<Entity> all = [];
                world.ForEachEntity(all);
                foreach (var old in all)
                    if (old != world.sharedEntity)
                        old.Destroy();
            })
        );
        test.Run(40);
        test.world.syncTest = new SyncTest(ticks: 6);
        long before = Used(test);
        test.Run(400);
        Assert.Equal(before, Used(test));
        Assert.True(test.world.syncTest.comparisons > 300);
    }

    static unsafe long Used(TestWorld test)
    {
        ref var allocator = ref test.state.allocator;
        long free = 0;
        for (int pot = 0; pot < FreeBlocks.POTS; pot++)
        for (int i = 0; i < allocator.freeBlocks[pot].length; i++)
            free += ((MemoryAllocator.BlockHeader*)allocator.GetPtr(allocator.freeBlocks[pot].items[i]))->size;
        long all = 0;
        for (uint i = 0; i < allocator.zonesCount; i++)
            all += allocator.zones[i]->size;
        // Headers come and go with the blocks.
        return (all - free) / 4096;
    }
}
