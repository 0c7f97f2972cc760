using Hollin;
using Hollin.Look;
using Hollin.Modelling;

namespace Orrery.Console;

/// <summary>Shows the group picture of the main screen, and portraits of all fighters and buildings in the colours of the rarities.</summary>
public sealed class PortraitsScene : Scenescript
{
    static readonly string[] buildings = ["hall", "yard", "spire", "clam", "altar", "plot", "ruin"];
    static readonly string[] rarities = ["8C98A1", "C9A878", "4FB06D", "2E8BFF", "8F4BE0", "E8932A", "E667A8"];

    const int width = 150,
        perRow = 12;

    readonly List<RenderTarget> portraits = [];
    GroupPicture group = null!;

    public static void Fill(Scene scene) => new Sceneprop("Portraits").Add<PortraitsScene>();

    protected override void OnCreated()
    {
        var models = FighterModels
            .Load(this)
            .Concat(buildings.Select(building => Engine.current.assets.Load<ModelAsset>($"buildings/{building}", this)))
            .ToArray();
        using (var studio = new Portraits())
            for (int i = 0; i < models.Length; i++)
                portraits.Add(studio.Draw(models[i], Color.Hex(rarities[i % rarities.Length]), width));
        group = new GroupPicture(
            models.Where(static m => m.name is "fiddler" or "needler" or "lampwright" or "sprats" or "bulwark"),
            Color.Hex("2E8BFF"),
            new int2(1180, 826)
        );
        Engine.current.drawing.Overlay += Draw;
    }

    protected override void OnDestroyed()
    {
        Engine.current.drawing.Overlay -= Draw;
        group.Dispose();
        foreach (var portrait in portraits)
            portrait.Dispose();
        Engine.current.assets.Release(this);
    }

    void Draw(QuadBatch quads)
    {
        var size = Engine.current.gpu.screenSize;
        quads.Add(null, new Rect(0, 0, size.x, size.y), default, Color.Hex("2A4A55"));
        AddUpright(quads, group.texture, new float2((size.x - group.texture.width) / 2f, 0));
        for (int i = 0; i < portraits.Count; i++)
            AddUpright(quads, portraits[i].color, new float2(20 + i % perRow * (width + 8), size.y - (i < perRow ? 2 : 1) * (portraits[i].height + 10)));
    }

    // In render targets the lowest row comes first.
    static void AddUpright(QuadBatch quads, Texture texture, float2 at) =>
        quads.Add(texture, new Rect(at.x, at.y, texture.width, texture.height), new Rect(0, texture.height, texture.width, -texture.height), Color.white);
}
