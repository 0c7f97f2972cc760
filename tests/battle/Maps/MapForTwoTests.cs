using Orrery.Gameplay;
using Xunit;
using UnitType = Orrery.Gameplay.UnitType;

namespace Orrery.Tests.Maps;

public sealed class MapForTwoTests
{
    [Fact]
    public void AMatchForTwoIgnoresOtherPlayersObjects()
    {
        const int crossing = 2;
        using var battle = TestBattle.Start(crossing);
        var owners = new List<int>();
        foreach (var unit in battle.world.GetFeature<UnitsFeature>()!.allUnits)
            if (unit.Read<UnitTypeComponent>().unitType == UnitType.MainBase || unit.Has<UnitCanMove>())
                owners.Add(battle.world.GetFeature<PlayersFeature>()!.GetActorIdByPlayerEntity(UnitUtils.GetOwner(in unit)));
        Assert.Equal([1, 2], owners.Distinct().Order());
    }
}
