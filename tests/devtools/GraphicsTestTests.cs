using Hollin;

namespace Orrery.Console.Tests;

public sealed class GraphicsTestTests
{
    [Fact]
    public void UnitsStandInRowsAndLeaveFromTheEnd()
    {
        using var game = new TestGame();
        game.Open("graphicstest");
        game.engine.RunFrame(0f);
        var test = game.engine.scenes.FindFirst<GraphicsTest>()!;
        Assert.Equal(50, Units().Length);
        test.AddOrRemoveUnits(5000);
        Assert.Equal(968, Units().Length);
        Assert.Equal(new float3(-105f, 0f, -50f), Units()[45].position);

        test.AddOrRemoveUnits(-960);
        game.engine.RunFrame(0f);
        Assert.Equal(Enumerable.Range(0, 8).Select(i => $"Unit {i}"), Units().Select(u => u.name));
        test.AddOrRemoveUnits(-9);
        game.engine.RunFrame(0f);
        Assert.Empty(Units());

        Sceneprop[] Units() => [.. test.prop.children.Where(c => c.name.StartsWith("Unit", StringComparison.Ordinal))];
    }
}
