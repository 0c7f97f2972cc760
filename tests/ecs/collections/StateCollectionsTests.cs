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

    struct Calendar : IComponentDisposable<Calendar>
    {
        public MemArrayAllocator<int> days;
        public MemArrayAllocator<MemArrayAllocator<int>> weeks;

        public void OnDispose(ref MemoryAllocator allocator) { }

        public void ReplaceWith(ref MemoryAllocator allocator, in Calendar other) => this = other;

        public void CopyFrom(ref MemoryAllocator allocator, in Calendar other) => this = other;
    }

    [Fact]
    public void ADifferenceIsFoundInArraysAndInTheirArrays()
    {
        using var test = new TestWorld();
        ref var allocator = ref test.state.allocator;
        var entity = new Entity("Calendar");
        var made = new Calendar { days = new(ref allocator, 3), weeks = new(ref allocator, 2) };
        made.weeks[in allocator, 1] = new(ref allocator, 7);
        entity.Set(made);
        var other = new State();
        other.CopyFrom(test.state);
        Assert.Null(StateComparison.FindDifference(test.state, other));

        made.days[in allocator, 2] = 5;
        Assert.Equal("Calendar of entity 1.days[2]: 5 or 0", StateComparison.FindDifference(test.state, other));
        made.days[in allocator, 2] = 0;
        made.weeks[in allocator, 1][in allocator, 6] = 4;
        Assert.Equal("Calendar of entity 1.weeks[1][6]: 4 or 0", StateComparison.FindDifference(test.state, other));
        made.weeks[in allocator, 1][in allocator, 6] = 0;
        entity.Set<Health>();
        Assert.Equal("entity 1 has Health: True or False", StateComparison.FindDifference(test.state, other));
    }

    [Fact]
    public void RoutesFollowRollbacksAndLeaveNoMemoryBehind()
    {
        using var test = new TestWorld(() =>
            new StepSystem(static world =>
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
        // Rounded, since block headers vary.
        return (all - free) / 4096;
    }
}
