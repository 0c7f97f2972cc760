using Hollin;
using Hollin.Navigation;
using Loam.ECS.Pathfinding;

namespace Orrery.Console;

/// <summary>
/// The navigation mesh of a map of 40 x 20 cells with forty obstacles, which can be dragged with the left button. The path goes from the blue ball to the
/// pointer, and the right button moves the ball. The path crosses the shallow river, the light-coloured one avoids it. The keys of <see cref="PathsGrid"/>
/// show the same ground as a grid.
/// </summary>
public sealed class PathsScene : Scenescript
{
    const float Width = 200,
        Depth = 100;
    const int River = 3,
        Bridge = 4;

    static readonly Constraint anywhere = Constraint.Default;
    static readonly Constraint dry = Constraint.Default with { checkArea = true, areaMask = ~(1L << River) };

    readonly List<Sceneprop> obstacles = [];
    readonly List<NavMeshSource> sources = [];
    Pathfinding pathfinding = null!;
    NavMeshGraph graph = null!;
    Camera camera = null!;
    Sceneprop start = null!;
    LineRenderer path = null!,
        dryPath = null!;
    Sceneprop? dragged;

    public static void Fill(Scene scene) => new Sceneprop("Paths").Add<PathsScene>();

    protected override void OnCreated()
    {
        camera = TestCamera.LookDown(halfHeight: 58f);
        graph = prop.Add<NavMeshGraph>(static g => (g.size, g.buildFloor) = (new int3((int)Width, 1, (int)Depth), true));
        pathfinding = prop.Add<Pathfinding>(p => p.graphs = [graph]);
        pathfinding.BuildAll();
        prop.Add<NavMeshRenderer>(r => r.graph = graph);
        prop.Add<PathsGrid>(g => (g.pathfinding, g.mesh, g.dry) = (pathfinding, graph, dry));
        path = AddLine("F0B43C", 1.2f);
        dryPath = AddLine("FFF3D6", 0.6f);
        start = new Sceneprop("Start", prop) { position = new float3(-88f, 0f, -30f), localScale = new float3(2f) };
        start.Add<MeshRenderer>(static r => (r.mesh, r.color) = (Engine.current.drawing.meshes.ball, Color.Hex("2E8BFF")));
        AddObstacles();
        UpdateMesh();
        DrawPaths(new float3(85f, 0f, 35f));
    }

    protected override void OnUpdate(float delta)
    {
        var input = Engine.current.input;
        if (input.mousePosition == float2.zero || !camera.ScreenToRay(input.mousePosition).HitsLevel(0f, out var pointer))
            return;
        if (input.MouseDown(0))
            dragged = obstacles.Find(o => math.distance(o.position, pointer) < math.max(o.localScale.x, o.localScale.z) * 0.5f);
        if (!input.MouseHeld(0))
            dragged = null;
        if (input.MouseHeld(1))
            start.position = pointer;
        if (dragged != null && dragged.position != pointer)
        {
            dragged.position = pointer;
            UpdateMesh();
        }
        DrawPaths(pointer);
    }

    void AddObstacles()
    {
        var random = new Random(3);
        for (int i = 0; i < 40; i++)
        {
            var box = new Sceneprop("Obstacle", prop)
            {
                position = new float3((random.NextSingle() - 0.5f) * Width * 0.9f, 0f, (random.NextSingle() - 0.5f) * Depth * 0.9f),
                localScale = new float3(3f + random.NextSingle() * 9f, 3f, 3f + random.NextSingle() * 9f),
                localRotation = quaternion.Euler(0f, i % 3 == 0 ? random.Next(90) : 0f, 0f),
            };
            var drawing = Engine.current.drawing;
            box.Add<MeshRenderer>(r => (r.mesh, r.material, r.color) = (drawing.meshes.box, drawing.materials.lit, Color.Hex("8A6B4A")));
            obstacles.Add(box);
        }
    }

    void UpdateMesh()
    {
        sources.Clear();
        sources.Add(NavMeshSource.Box(float3.zero, quaternion.Euler(0f, 12f, 0f), new float3(14f, 1f, Depth * 1.2f), River));
        sources.Add(NavMeshSource.Box(new float3(4f, 0f, 22f), quaternion.Euler(0f, 12f, 0f), new float3(20f, 2f, 7f), Bridge));
        foreach (var box in obstacles)
            sources.Add(NavMeshSource.Box(box.position, box.localRotation, box.localScale, NavMeshSource.NotWalkable));
        graph.UpdateGraph(sources.ToArray());
    }

    void DrawPaths(float3 to)
    {
        Draw(path, anywhere, to);
        Draw(dryPath, dry, to);
    }

    void Draw(LineRenderer line, Constraint constraint, float3 to)
    {
        var found = pathfinding.CalculatePath(start.position, to, constraint);
        line.SetPositions(found.navMeshPoints is { } points ? points.AsSpan() : []);
        found.Recycle();
    }

    LineRenderer AddLine(string color, float width) =>
        new Sceneprop("Path", prop) { position = float3.up * 0.2f }.Add<LineRenderer>(line =>
        {
            (line.normal, line.color, line.sortingOrder) = (float3.up, Color.Hex(color), 2);
            line.SetWidth(width, width);
        });
}
