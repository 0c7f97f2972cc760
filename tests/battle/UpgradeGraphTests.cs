using Orrery.Gameplay;

namespace Orrery.Tests;

public sealed class UpgradeGraphTests
{
    /// <summary>Which types a type can become, in the order of its offers.</summary>
    static readonly Dictionary<int, int[]> offers = new()
    {
        [1] = [2, 3, 4],
        [2] = [5],
        [3] = [6],
        [4] = [3],
        [5] = [6],
        [6] = [1],
        [7] = [],
    };

    [Theory]
    [InlineData(1, 3, new[] { 1, 3 })]
    [InlineData(1, 6, new[] { 1, 3, 6 })]
    [InlineData(2, 6, new[] { 2, 5, 6 })]
    [InlineData(4, 1, new[] { 4, 3, 6, 1 })]
    [InlineData(1, 1, null)]
    [InlineData(1, 7, null)]
    [InlineData(8, 1, null)]
    public void TheShortestPathIsFoundAndTheFirstOfEqualOnes(int from, int to, int[]? way)
    {
        var graph = new UpgradeGraph();
        foreach (var (type, others) in offers)
            Assert.True(graph.AddNode(type, Array.ConvertAll(others, static id => new IsConvertable.Item { unitType = id })));
        graph.ScanGraph();
        Assert.Equal(way, graph.FindNextUpgradeSteps(from, to));
        // The same after another query.
        graph.FindNextUpgradeSteps(5, 3);
        Assert.Equal(way, graph.FindNextUpgradeSteps(from, to));
    }
}
