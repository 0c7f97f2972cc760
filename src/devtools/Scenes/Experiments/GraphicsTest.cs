using Hollin;
using Hollin.Look;

namespace Orrery.Console;

/// <summary>Measures how many figures can be drawn, and the cost of light and outlines.</summary>
public sealed partial class GraphicsTest : Scenescript
{
    const int maxUnits = 968,
        initialUnits = 50,
        unitsPerRow = 44;
    const float spacing = 5f;

    static readonly string[] models = ["fiddler", "needler", "lampwright", "sprats", "piper", "angler", "urchineer", "bulwark", "skate", "nautilus"];

    readonly List<GraphicsTestUnit> units = [];
    readonly List<Sceneprop> gridLines = [];
    BattlePicture picture = null!;
    Camera camera = null!;
    DepthOutline outline = null!;
    int rateBefore;
    float elapsed;
    int frames,
        highest,
        lowest = int.MaxValue;

    public static void Fill(Scene scene) => new Sceneprop("Graphics test").Add<GraphicsTest>();

    protected override void OnCreated()
    {
        camera = new Sceneprop("Camera").Add<Camera>();
        picture = new BattlePicture(camera);
        picture.LookAt(new float2(-22f, -6f), 60f);
        picture.ShowGround(new GroundMap(56, 30, spacing));
        outline = camera.prop.Add<DepthOutline>(static o => o.enabled = false);
        AddPanel();
    }

    protected override void OnStart()
    {
        rateBefore = Engine.current.time.targetFrameRate;
        Engine.current.time.targetFrameRate = 1000;
        AddOrRemoveUnits(initialUnits);
    }

    protected override void OnUpdate(float delta)
    {
        foreach (var unit in units)
            unit.Walk(delta);
        CountFrame(Engine.current.time.unscaledDelta);
    }

    protected override void OnDestroyed()
    {
        Engine.current.time.targetFrameRate = rateBefore;
        panel.Hide(immediately: true);
        picture.Dispose();
    }

    /// <summary>The number stays between 0 and 968.</summary>
    public void AddOrRemoveUnits(int delta)
    {
        int wanted = Math.Clamp(units.Count + delta, 0, maxUnits);
        for (int i = units.Count; i < wanted; i++)
        {
            var position = new float3(spacing * i - 110f - 220f * (i / unitsPerRow), 0f, spacing * (i / unitsPerRow) - 55f);
            var unit = new Sceneprop($"Unit {i}", prop) { position = position }.Add<GraphicsTestUnit>();
            unit.SetModel(picture, Engine.current.random.Pick(models), side: 1 + i % 2);
            unit.SetMaterial(unitMaterial);
            units.Add(unit);
        }
        for (int i = units.Count - 1; i >= wanted; i--)
        {
            units[i].prop.Destroy();
            units.RemoveAt(i);
        }
        unitsText.Text = $"UNITS: {units.Count}";
    }

    public void ShowOrHideGrid()
    {
        if (gridLines.Count == 0)
            AddGrid();
        else
            gridLines.ForEach(static l => l.SetActive(!l.activeSelf));
    }

    public void SetMaterial(UnitMaterial material)
    {
        unitMaterial = material;
        foreach (var unit in units)
            unit.SetMaterial(material);
    }

    public void DisableOutlines() => picture.hasInkLines = outline.enabled = false;

    /// <summary>Draws an outline around each figure, from its mesh.</summary>
    public void SetVertexOutline()
    {
        DisableOutlines();
        picture.hasInkLines = true;
    }

    /// <summary>Draws an outline wherever the depth of the finished picture jumps.</summary>
    public void SetPostProcessOutline()
    {
        DisableOutlines();
        outline.enabled = true;
    }

    UnitMaterial unitMaterial = UnitMaterial.Standard;

    void CountFrame(float seconds)
    {
        elapsed += seconds;
        frames++;
        if (elapsed <= 1f)
            return;
        (highest, lowest) = (Math.Max(highest, frames), Math.Min(lowest, frames));
        rateText.Text = $"FPS: {frames} MAX: {highest} MIN: {lowest}";
        elapsed -= 1f;
        frames = 0;
    }

    void AddGrid()
    {
        for (int i = 0; i <= unitsPerRow; i++)
            AddGridLine(new float3(i * spacing - 112.5f, 0.05f, -57.5f), new float3(0f, 0f, 110f));
        for (int i = 0; i <= maxUnits / unitsPerRow; i++)
            AddGridLine(new float3(-112.5f, 0.05f, i * spacing - 57.5f), new float3(220f, 0f, 0f));
    }

    void AddGridLine(float3 from, float3 along)
    {
        var line = new Sceneprop("Grid line", prop);
        line.Add<LineRenderer>(static l => (l.normal, l.widthMultiplier, l.color) = (float3.up, 0.25f, Color.Hex("F8EEDC").WithAlpha(0.5f)))
            .SetPositions([from, from + along]);
        gridLines.Add(line);
    }
}
