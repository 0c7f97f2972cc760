namespace Hollin.Tests;

public sealed class WeftTests
{
    struct Square(int[] values) : IWeftJob
    {
        public readonly void Execute(int index) => values[index] += index * index;
    }

    struct Nested(int[] values) : IWeftJob
    {
        public readonly void Execute(int index)
        {
            var inner = new Square(values);
            if (index == 3)
                throw new InvalidDataException("three");
            Weft.For(values.Length, 1, ref inner);
        }
    }

    [Fact]
    public void EveryIndexRunsOnceHoweverOftenLoopsFollowEachOther()
    {
        var values = new int[1000];
        var job = new Square(values);
        for (int round = 0; round < 2000; round++)
            Weft.For(values.Length - round % 7, 1 + round % 50, ref job);
        Assert.Equal(Enumerable.Range(0, 994).Select(i => i * i * 2000), values[..994]);
    }

    [Fact]
    public void LoopsAllocateNothing()
    {
        var job = new Square(new int[64]);
        Weft.For(64, 4, ref job);
        Allocations.AssertNone(() =>
        {
            for (int i = 0; i < 100; i++)
                Weft.For(64, 4, ref job);
        });
    }

    [Fact]
    public void AJobsFailureReachesTheCallerAfterTheOthersHaveEnded()
    {
        var job = new Nested(new int[10]);
        Assert.Throws<InvalidDataException>(() => Weft.For(6, 1, ref job));
    }
}
