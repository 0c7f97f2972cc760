namespace Loam.ECS.Tests;

public sealed class FilterTests
{
    [Fact]
    public void EqualQueriesShareOneFilter()
    {
        using var test = new TestWorld();
        var filter = Filter.Create("One").With<Health>().With<Speed>().Without<IsStunned>().Push();
        Assert.Equal(filter, Filter.Create("Two").Without<IsStunned>().With<Speed>().With<Health>().With<Speed>().Push());
        Filter[] others =
        [
            filter,
            Filter.Create().With<Health>().Without<IsStunned>().Push(),
            Filter.Create().With<Health>().With<Speed>().Without<IsStunned>().WithoutShared<Title>().Push(),
            Filter.Create().With<Health>().With<Speed>().Without<IsStunned>().WithinTicks(2).Push(),
            Filter.Create().Any<Health, Speed>().Any<Health, Speed>().Push(),
            Filter.Create().Any<Health, Speed>().Any<IsStunned, Title>().Push(),
            Filter.Create().Any<Health, Speed>().Push(),
        ];
        Assert.Distinct(others);
    }

    [Fact]
    public void ALoopVisitsInitialMatchesExceptDeadOnes()
    {
        var seen = new List<int>();
        int countInside = 0,
            countAfter = 0;
        Filter units = default;
        using var test = new TestWorld(() =>
            new StepSystem(_ =>
            {
                foreach (var unit in units)
                {
                    seen.Add(unit.id);
                    if (unit.id == 1)
                    {
                        new Entity(2, 1).Destroy();
                        new Entity(3, 1).Remove<Health>();
                        new Entity("Late").Set<Health>();
                    }
                    countInside = units.Count;
                }
                countAfter = units.Count;
            })
        );
        units = Filter.Create().With<Health>().Push();
        for (int i = 0; i < 4; i++)
            new Entity("Unit").Set<Health>();
        test.Run();
        Assert.Equal([1, 3, 4], seen);
        Assert.Equal(4, countInside);
        Assert.Equal(3, countAfter);
    }

    [Fact]
    public void ClausesMatchTheRightEntities()
    {
        using var test = new TestWorld();
        var both = Filter.Create().With<Health>().With<Speed>().Push();
        var either = Filter.Create().Any<Health, Speed>().Without<IsStunned>().Push();
        var unlessTitled = Filter.Create().With<Health>().WithoutShared<Title>().Push();
        var healthy = new Entity("a").Set<Health>();
        var fast = new Entity("b").Set<Speed>();
        var full = new Entity("c").Set<Speed>().Set<Health>();
        var stunned = new Entity("d").Set<Health>().Set<Speed>().Set<IsStunned>();
        test.Run();
        Assert.Equal([full, stunned], both.ToArray());
        Assert.Equal([healthy, fast, full], either.ToArray());
        Assert.Equal(3, unlessTitled.Count);
        test.world.SetSharedData(new Title { text = "Pause" });
        Assert.Equal(0, unlessTitled.Count);
        Assert.Empty(unlessTitled.ToArray());
    }

    [Fact]
    public void AFilterCreatedTooLateIsReported()
    {
        using var test = new TestWorld();
        new Entity("Unit").Set<Health>();
        Filter.Create().With<Speed>().Push();
        Assert.Empty(LoggedErrors.Take());
        Filter.Create().With<Health>().Push();
        Assert.StartsWith("A filter asks for Health only now", Assert.Single(LoggedErrors.Take()));
    }

    [Theory]
    [InlineData(WithinType.GroupByChunk, 3, 11, "1 2 3 4|5 6 7 8|9 10")]
    [InlineData(WithinType.GroupByChunk, 3, 1, "1 2 3 4 5 6 7 8 9 10|1 2 3 4 5 6 7 8 9 10|1 2 3 4 5 6 7 8 9 10")]
    [InlineData(WithinType.GroupByEntityId, 4, 1, "4 8|1 5 9|2 6 10")]
    public void AFilterSpreadsItsEntitiesOverTicks(WithinType type, int ticks, int minimum, string expected)
    {
        var seen = new List<string>();
        Filter filter = default;
        using var test = new TestWorld(() => new StepSystem(_ => seen.Add(string.Join(' ', filter.ToArray().Select(static entity => entity.id)))));
        filter = Filter.Create().With<Health>().WithinTicks(ticks, type, minimum).Push();
        for (int i = 0; i < 10; i++)
            new Entity("Unit").Set<Health>();
        test.Run(3);
        Assert.Equal(expected, string.Join('|', seen));
    }
}
