using Hollin;
using Hollin.Look;
using Hollin.Modelling;

namespace Orrery.Console;

/// <summary>Shows every fighter with its animations in two colours, all buildings, and one fighter in all colours.</summary>
public sealed class FiguresScene : Scenescript
{
    // More fighters stand in a second pair of rows.
    const int perRow = 10;

    static readonly (string model, float width)[] buildings =
    [
        ("hall", 16.5f),
        ("yard", 11.6f),
        ("spire", 7.6f),
        ("clam", 10f),
        ("altar", 10.2f),
        ("plot", 9.6f),
        ("ruin", 10f),
    ];

    static readonly (string model, float width)[] altars =
    [
        ("spring", 12f),
        ("boneyard", 12f),
        ("beacon", 12f),
        ("cold-beacon", 12f),
        ("ward", 12f),
        ("brazier", 12f),
        ("hoard", 10f),
        ("hoard-open", 10f),
    ];

    readonly List<Figure> figures = [];
    BattlePicture picture = null!;

    public static void Fill(Scene scene) => new Sceneprop("Figures").Add<FiguresScene>();

    protected override void OnCreated()
    {
        picture = new BattlePicture(new Sceneprop("Camera").Add<Camera>());
        picture.LookAt(float2.zero, 38.5f);
        var ground = new GroundMap(40, 20, 5f);
        ground.clearings.Add(new GroundMap.Clearing(float2.zero, 200f));
        picture.ShowGround(ground);
        AddFighters();
        AddBuildings(buildings, -14.4f, side: 1);
        AddBuildings(altars, -31.8f, side: 2);
        for (int i = 0; i < 9; i++)
            Add("fighters/fiddler", 34.3f + i % 3 * 6f, 12.5f - i / 3 * 10f, (i + 1) % 9, MathF.PI + 0.3f);
    }

    protected override void OnUpdate(float delta)
    {
        // They stand for three seconds, attack for three and walk for three.
        float now = (float)(Engine.current.time.now % 9.0);
        foreach (var figure in figures)
        {
            figure.attack = now is > 3f and < 6f ? now % 1f : 0f;
            figure.walk = now > 6f ? 1f : 0f;
        }
    }

    protected override void OnDestroyed() => picture.Dispose();

    void AddFighters()
    {
        ModelAsset[] fighters = [.. FighterModels.Load(this)];
        AddFighters(fighters.AsSpan(0, perRow), 35.4f);
        AddFighters(fighters.AsSpan(perRow), 14.4f);
    }

    void AddFighters(ReadOnlySpan<ModelAsset> fighters, float z)
    {
        float x = 0f;
        foreach (var model in fighters)
            x -= WidthOf(model) / 2f;
        foreach (var model in fighters)
        {
            for (int row = 0; row < 2; row++)
            {
                var figure = Add($"fighters/{model.name}", x + WidthOf(model) / 2f, z - row * 10.2f, row + 1, MathF.PI + (row == 0 ? 0.42f : -0.42f));
                figure.scale = 1.27f;
                // Moved down, because flyers would be drawn in the row above.
                figure.position.z -= figure.model.altitude * 0.85f;
                figures.Add(figure);
            }
            x += WidthOf(model);
        }
    }

    static float WidthOf(ModelAsset model) => 4.2f + model.radius * model.size * 2.1f;

    void AddBuildings((string model, float width)[] row, float z, int side)
    {
        float x = -46.5f;
        foreach (var (model, width) in row)
        {
            Add($"buildings/{model}", x + width / 2f, z, side, 0f);
            x += width;
        }
    }

    Figure Add(string model, float x, float z, int side, float yaw)
    {
        var figure = picture.Add(model);
        (figure.position, figure.side, figure.yaw) = (new float3(x, 0, z), side, yaw);
        return figure;
    }
}
