using Hollin;
using Hollin.Look;

namespace Orrery.Console;

/// <summary>A battle on invented data: one side's view of a fight by day, dusk or night.</summary>
public sealed class ShoreScene : Scenescript
{
    const float east = MathF.PI / 2f, west = -east;

    readonly List<ShoreFighter> fighters = [];
    readonly GroundMap map = ShoreMap.Create();
    readonly List<(float2 centre, float radius)> eyes = [];
    public BattlePicture picture { get; private set; } = null!;
    ZoneRope contested = null!;
    float untilBurst;

    public Hour hour { get; set; }

    public static Action<Scene> At(Hour hour) => _ => new Sceneprop("Shore").Add<ShoreScene>(s => s.hour = hour);

    protected override void OnCreated()
    {
        picture = new BattlePicture(new Sceneprop("Camera").Add<Camera>());
        picture.LookAt(new float2(0, -7), 42f);
        picture.ShowHour(hour);
        AddBuildings();
        AddFighters();
        AddLandmarks();
        picture.ShowGround(map);
        picture.AddMist(new float2(-19, -13.5f), 8.5f);
        contested = AddZone(new float2(-3.5f, 0), new float2(11, 9.5f), 1);
        (contested.taker, contested.progress) = (2, 0.24f);
        AddZone(new float2(-33, -17), new float2(7.2f, 6.4f), 1);
        AddZone(new float2(33, 17), new float2(7.2f, 6.4f), 2);
        LiftFog();
    }

    protected override void OnUpdate(float delta)
    {
        foreach (var fighter in fighters)
            fighter.Update(delta);
        contested.progress = (contested.progress + delta * 0.03f) % 1f;
        picture.sprites.Path([new(-14, 0, 29.5f), new(-3, 0, 32), new(3, 0, 34)], Color.Hex("FFF3DC"));
        if ((untilBurst -= delta) > 0f)
            return;
        untilBurst = 3f;
        picture.Play("burst", new float3(25, 0, -8.5f));
        picture.Play("scorch", new float3(25, 0, -8.5f));
        picture.Play("death", new float3(14.5f, 0, -12), side: 2);
    }

    protected override void OnDestroyed() => picture.Dispose();

    void AddBuildings()
    {
        AddBoth("hall", -57, 2, 22);
        AddBoth("yard", -45, 23, 17);
        AddBoth("yard", -46, -19, 17);
        AddBoth("clam", -63, 21, 17);
        AddBoth("spire", -28, 9, 17);
        AddBoth("plot", -31, -14, 0);
        AddBuilding("altar", -3.5f, 1, 1, 17);
        AddBuilding("ruin", 27, 24, 0, 0);
        AddBuilding("spire", -27, -27, 1, 17);
    }

    void AddFighters()
    {
        AddRow("fiddler", 1, east, [new(9.5f, 9.5f), new(12, 3), new(10.5f, -3.5f), new(13.5f, -9), new(-10.8f, -24), new(-11.6f, -31.5f)]);
        AddRow("needler", 1, east, [new(0, 12.5f), new(2, -10), new(5.5f, -15.5f), new(-5, -12), new(-18.5f, -22), new(-19, -33)]);
        AddRow("lampwright", 1, east, [new(4.5f, 6.5f), new(-16, -27.5f)]);
        AddRow("bulwark", 1, east, [new(7.5f, 17)]);
        AddRow("urchineer", 1, east, [new(-12.5f, -6)]);
        AddRow("angler", 1, east, [new(15, -15.5f)]);
        AddRow("skate", 1, east, [new(-4, 20), new(3.5f, 26)]);
        AddRow("fiddler", 2, west, [new(14.2f, 10), new(16.8f, 4.2f), new(15.2f, -2.8f), new(18.5f, -8.2f), new(-6, -22.5f), new(-3.5f, -28.5f), new(-7, -33)]);
        AddRow("needler", 2, west, [new(23, 8.5f), new(25.5f, 2.5f), new(22, -1.5f), new(4, -24), new(5.5f, -31)]);
        AddRow("lampwright", 2, west, [new(26, -16.5f)]);
        AddRow("bulwark", 2, west, [new(15.8f, 17)]);
        AddRow("sprats", 2, west, [new(20, -14), new(18.5f, -19)]);
        AddRow("nautilus", 2, west, [new(24.5f, 15)]);
        AddRow("skate", 2, west, [new(10, -27)]);
        foreach (var fighter in fighters)
            FindWork(fighter);
        AddRow("fiddler", 1, east, [new(-37, -3.5f), new(-41, -6.5f)]);
        AddRow("needler", 1, east, [new(-42.5f, -1.5f)]);
        int raiders = fighters.Count;
        AddRow("piper", 1, east, [new(-19, 33.5f), new(-19, 28.5f), new(-19, 23.5f)]);
        AddRow("fiddler", 1, east, [new(-26, 33.5f), new(-26, 28.5f), new(-26, 23.5f)]);
        foreach (var raider in fighters.Skip(raiders))
            (raider.figure.walk, raider.figure.isSelected) = (1f, true);
    }

    void AddLandmarks()
    {
        AddLandmark("wreck", new float2(64, 24), 0.9f, 1.15f);
        AddLandmark("whale-ribs", new float2(-71, -15), -0.6f, 0.95f);
        AddLandmark("whale-ribs", new float2(30, -33), 1.9f, 1f);
    }

    void LiftFog()
    {
        const float node = 1.25f;
        int width = (int)(map.area.width / node), height = (int)(map.area.height / node);
        eyes.AddRange(fighters.Where(static f => f.figure.side == 1).Select(static f => (new float2(f.figure.position.x, f.figure.position.z), 14f)));
        eyes.Add((new float2(33, 12), 13f));
        var nodes = new byte[width * height];
        for (int i = 0; i < nodes.Length; i++)
        {
            var at = map.area.position + new float2(i % width + 0.5f, i / width + 0.5f) * node;
            nodes[i] = eyes.Exists(e => (e.centre - at).length < e.radius) ? (byte)255 : (byte)0;
        }
        picture.fog = new FogOfWar(width, height, map.area);
        picture.fog.Show(nodes, atOnce: true);
    }

    void AddBoth(string model, float x, float z, float sight)
    {
        AddBuilding(model, x, z, 1, sight);
        // Across the map one only remembers.
        AddBuilding(model, -x, -z, 2, 0).fog = x < -40 ? 0.9f : 0f;
    }

    Figure AddBuilding(string model, float x, float z, int side, float sight)
    {
        var building = picture.Add($"buildings/{model}");
        (building.position, building.side) = (new float3(x, 0, z), side);
        map.clearings.Add(new GroundMap.Clearing(new float2(x, z), building.model.radius));
        if (sight > 0)
            eyes.Add((new float2(x, z), sight));
        return building;
    }

    void AddRow(string model, int side, float yaw, ReadOnlySpan<float2> places)
    {
        foreach (var place in places)
        {
            var figure = picture.Add($"fighters/{model}");
            (figure.position, figure.side, figure.yaw) = (new float3(place.x, 0, place.y), side, yaw);
            fighters.Add(new ShoreFighter(picture, figure));
        }
    }

    void AddLandmark(string model, float2 at, float yaw, float scale)
        => map.landmarks.Add(new GroundMap.Landmark(Engine.current.assets.Load<Hollin.Modelling.ModelAsset>($"things/{model}", picture), at, yaw, scale));

    ZoneRope AddZone(float2 centre, float2 half, int owner)
    {
        var outline = new float2[48];
        for (int i = 0; i < outline.Length; i++)
        {
            // Rounder than a box, more of a box than an ellipse.
            float angle = i * MathF.Tau / outline.Length, c = MathF.Cos(angle), s = MathF.Sin(angle);
            float reach = MathF.Pow(MathF.Pow(MathF.Abs(c), 3.2f) + MathF.Pow(MathF.Abs(s), 3.2f), -1f / 3.2f);
            outline[i] = centre + new float2(c, s) * half * reach;
        }
        var zone = picture.AddZone(outline);
        zone.owner = owner;
        return zone;
    }

    void FindWork(ShoreFighter fighter)
    {
        var figure = fighter.figure;
        if (figure.model.name == "lampwright")
            fighter.friend = fighters.Where(f => f != fighter && f.figure.side == figure.side).MinBy(f => (f.figure.position - figure.position).lengthSquared);
        else
            fighter.foe = fighters.Where(f => f.figure.side != figure.side).MinBy(f => (f.figure.position - figure.position).lengthSquared)?.figure;
    }
}
