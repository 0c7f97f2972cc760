using Hollin;
using Loam.ECS;
using Loam.ECS.Pathfinding;
using Loam.ECS.Pathfinding.Features;
using Orrery.Gameplay;
using Xunit;
using UnitType = Orrery.Gameplay.UnitType;

namespace Orrery.Tests.Maps;

public sealed class MapForTwoTests
{
    [Fact]
    public void AMatchForTwoLeavesOutWhatBelongsToOthers()
    {
        const int crossing = 2;
        using var battle = TestBattle.Start(crossing);
        var owners = new List<int>();
        foreach (var unit in battle.world.GetFeature<UnitsFeature>()!.allUnits)
            if (unit.Read<UnitTypeComponent>().unitType == UnitType.MainBase || unit.Has<UnitCanMove>())
                owners.Add(battle.world.GetFeature<PlayersFeature>()!.GetActorIdByPlayerEntity(UnitUtils.GetOwner(in unit)));
        Assert.Equal([1, 2], owners.Distinct().Order());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(4)]
    [InlineData(5)]
    public void BothSidesHaveEquallyFarToAllBuildings(int map)
    {
        using var battle = TestBattle.Start(map);
        var buildings = new List<Entity>();
        foreach (var unit in battle.world.GetFeature<UnitsFeature>()!.allUnits)
            if (unit.Has<IsBuilding>())
                buildings.Add(unit);
        var ways = buildings.Where(static unit => unit.Read<UnitTypeComponent>().unitType == UnitType.MainBase).Select(WaysFrom).ToList();
        Assert.Equal(2, ways.Count);
        Assert.All(ways[0].Zip(ways[1]), static pair => Assert.InRange(pair.Second, pair.First - 1f, pair.First + 1f));

        List<float> WaysFrom(Entity hall) =>
            [.. buildings.Where(other => other != hall).Select(other => Length(battle, hall.GetPosition(), other.GetPosition())).Order()];
    }

    static float Length(TestBattle battle, float3 from, float3 to)
    {
        var path = battle.world.GetFeature<PathfindingFeature>()!.CalculatePath(from, to, Constraint.Default with { graphMask = 1 });
        Assert.True(path.isFound);
        float length = 0f;
        for (int i = 1; i < path.navMeshPoints!.Count; i++)
            length += math.distance(path.navMeshPoints[i - 1], path.navMeshPoints[i]);
        path.Recycle();
        return length;
    }
}
