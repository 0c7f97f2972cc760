namespace Loam.ECS.Tests;

/// <summary>Many statuses that come and go in every order.</summary>
public sealed unsafe class StatusTests
{
    struct Status<TRow, TColumn> : IStructComponent
    {
        public float strength;
    }

    /// <summary>Accesses one status type without generics.</summary>
    sealed record Kind(Filter bearers, Func<Entity, bool> isOn, Action<Entity, float> set);

    readonly List<Kind> kinds = [];

    [Fact]
    public void StatusesInAnyOrderKeepTheStateSmallAndFiltersCorrect()
    {
        using var test = new TestWorld(() => new StepSystem(SetSomeStatuses));
        Add<int>();
        Add<uint>();
        Add<long>();
        Add<ulong>();
        Add<short>();
        Add<ushort>();
        for (int i = 0; i < 100; i++)
            test.world.AddEntity("Unit").Set<Health>();
        test.world.syncTest = new SyncTest(ticks: 3);
        uint half = 0;
        for (int tick = 0; tick < 1500; tick++)
        {
            test.Run();
            if (tick == 750)
                half = BytesOf(test.state);
            if (tick % 50 == 0)
                CheckFilters(test.world);
        }
        Assert.Equal(half, BytesOf(test.state));
        Assert.InRange(half, 0u, 1_000_000u);
    }

    void Add<TRow>()
    {
        Add<TRow, int>();
        Add<TRow, uint>();
        Add<TRow, long>();
        Add<TRow, ulong>();
        Add<TRow, short>();
    }

    void Add<TRow, TColumn>() =>
        kinds.Add(
            new Kind(
                Filter.Create().With<Status<TRow, TColumn>>().Push(),
                static unit => unit.Has<Status<TRow, TColumn>>(),
                static (unit, seconds) => unit.Set(new Status<TRow, TColumn> { strength = seconds }, ComponentLifetime.NotifyAllSystemsBelow, seconds)
            )
        );

    void SetSomeStatuses(World world)
    {
        for (int id = 1; id <= 100; id++)
            if (world.GetRandomRange(0, 4) == 0)
                kinds[world.GetRandomRange(0, kinds.Count)].set(world.GetEntityById(id), world.GetRandomRange(0.2f, 4f));
    }

    void CheckFilters(World world)
    {
        var units = new List<Entity>();
        world.ForEachEntity(units);
        Assert.All(
            kinds,
            kind => Assert.Equal(units.Where(kind.isOn).Select(static unit => unit.id).Order(), kind.bearers.ToArray().Select(static unit => unit.id).Order())
        );
    }

    static uint BytesOf(State state)
    {
        uint bytes = 0;
        for (uint i = 0; i < state.allocator.zonesCount; i++)
            bytes += state.allocator.zones[i]->zeroedFrom;
        return bytes;
    }
}
