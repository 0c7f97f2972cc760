using Hollin;
using Orrery.Map.Triggers;
using UnitType = Orrery.Common.UnitType;

namespace Orrery.Tests.Maps;

/// <summary>Whatever somebody makes in the workshop, a battle on it goes on, and the log says what is odd about the map.</summary>
public sealed class EditedMapTests
{
    static readonly Dictionary<string, (Action<MapData> edit, string? warning)> cases = new()
    {
        ["no hall"] = (static map => RemoveHalls(map.zones), "No player has a main base."),
        ["one hall"] = (static map => RemoveHalls(map.zones.FindAll(static zone => zone.owner == Player.Player2)), "Only Player1 has a main base."),
        ["no way"] = (static map => Wall(map, static x => Math.Abs(x) <= 1), "No way leads from the main base of Player1 to that of Player2."),
        ["all rock"] = (static map => Wall(map, static _ => true), "The building \"hall\" on cell (-16, 0) stands where nobody can walk."),
        ["no place"] = (static map => map.triggers.Add(new MapData.Trigger
        {
            id = 77, name = "Storm", playerMask = PlayerMask.Player1,
            actions = [new Orrery.Map.Triggers.Actions.Create { locationId = 78 }, new Orrery.Map.Triggers.Actions.RunTrigger { triggerId = 79 }],
        }), "\"Create\" of the trigger \"Storm\" speaks of a location that does not exist, which means the whole map."),
        ["no ground"] = (static map =>
        {
            map.units.Clear();
            map.zones.Clear();
            foreach (int[] layer in new[] { map.tiles, map.backTiles, map.frontTiles })
                Array.Fill(layer, -1);
        }, null),
        ["all in one place"] = (static map =>
        {
            foreach (var unit in map.allUnits)
                unit.position = default;
        }, null),
        ["zones without cells"] = (static map => map.zones.ForEach(static zone => zone.points.Clear()), null),
        ["boxes without sense"] = (static map => map.dropZones.Add(new MapData.DropZone
        {
            position = new int3(900, 900, 0), range = -3f, fromToTime = new float2(0f, -1f), fromToValue = new int2(int.MaxValue, int.MinValue),
        }), null),
    };

    public static TheoryData<string> Cases => [.. cases.Keys];

    [Theory]
    [MemberData(nameof(Cases))]
    public void ABattleOnAnOddMapGoesOn(string name)
    {
        var (edit, warning) = cases[name];
        var warnings = new List<string>();
        Log.MessageLogged += Keep;
        try
        {
            using var battle = TestBattle.StartOnEdited(edit);
            Assert.Null(battle.failure);
            battle.Run(600);
        }
        finally
        {
            Log.MessageLogged -= Keep;
        }
        if (warning != null)
            Assert.Contains($"The map \"duel\": {warning}", warnings);

        void Keep(LogType type, string message)
        {
            if (type == LogType.Warning)
                warnings.Add(message);
        }
    }

    static void RemoveHalls(List<MapData.Zone> zones) => zones.ForEach(static zone => zone.units.RemoveAll(static unit => unit.unitType == UnitType.MainBase));

    static void Wall(MapData map, Func<int, bool> isWall)
    {
        int rock = map.tiles.Max();
        for (int i = 0; i < map.tiles.Length; i++)
            if (isWall(i % (int)map.sizeX - (int)map.sizeX / 2))
                map.tiles[i] = rock;
    }
}
