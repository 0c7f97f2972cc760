using Hollin;
using Loam.ECS;

namespace Orrery.Console;

/// <summary>Fills a quad tree with random points and searches it around the mouse. The points inside the square turn red.</summary>
public sealed class QuadTreeTest : Scenescript
{
    static readonly AABB2D bounds = new(float2.zero, new float2(400f, 200f));

    /// <summary>Number of points in the tree, which is filled again when this changes.</summary>
    public int nodesCount { get; set; } = 100;

    /// <summary>Half the side length of the searched square.</summary>
    public float seekerRadius { get; set; } = 10f;

    public Sceneprop seeker { get; private set; } = null!;
    public ReadOnlySpan<QuadElement<int>> elements => items;
    public ReadOnlySpan<QuadElement<int>> found => results.AsSpan();

    QuadElement<int>[] items = [];
    NativeQuadTree<int> tree;
    NativeList<QuadElement<int>> results;
    Camera camera = null!;
    LineRenderer square = null!;
    float2 searchedAt = new(float.NaN);

    public static void Fill(Scene scene) => new Sceneprop("Quad tree").Add<QuadTreeTest>(test => (test.nodesCount, test.seekerRadius) = (4000, 30f));

    protected override void OnCreated()
    {
        camera = TestCamera.LookDown(halfHeight: 235f);
        seeker = new Sceneprop("Seeker", prop);
        prop.Add<PointsRenderer>(points => points.test = this);
        DrawSquare(new Sceneprop("Bounds", prop), bounds, Color.Hex("4A3B2A"));
        square = DrawSquare(new Sceneprop("Square", prop), default, Color.Hex("DC3A30"));
    }

    protected override void OnEnabled()
    {
        tree = new NativeQuadTree<int>(bounds, NativeKind.Persistent, maxDepth: 4, maxLeafElements: 16, initialElementsCapacity: 256);
        results = new NativeList<QuadElement<int>>(256);
    }

    protected override void OnDisabled()
    {
        tree.Dispose();
        results.Dispose();
        items = [];
        searchedAt = new float2(float.NaN);
    }

    protected override void OnUpdate(float delta)
    {
        var mouse = Engine.current.input.mousePosition;
        if (mouse != float2.zero && camera.ScreenToRay(mouse).HitsLevel(0f, out var point))
            seeker.position = point;
        if (items.Length != nodesCount)
            Refill();
        if (searchedAt != seeker.position.XZ())
            Search();
    }

    void Refill()
    {
        var random = new Random(1);
        items = new QuadElement<int>[nodesCount];
        for (int i = 0; i < items.Length; i++)
        {
            var position = new float2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f);
            items[i] = new QuadElement<int> { pos = bounds.center + position * bounds.size, element = i };
        }
        tree.ClearAndBulkInsert(items);
        searchedAt = new float2(float.NaN);
    }

    void Search()
    {
        searchedAt = seeker.position.XZ();
        var searched = new AABB2D(searchedAt, new float2(seekerRadius));
        tree.RangeQuery(searched, results);
        square.SetPositions(Corners(searched));
    }

    static LineRenderer DrawSquare(Sceneprop at, AABB2D box, Color color) =>
        at.Add<LineRenderer>(line =>
        {
            (line.normal, line.color, line.widthMultiplier) = (float3.up, color, 1.5f);
            line.SetPositions(Corners(box));
        });

    static float3[] Corners(AABB2D box)
    {
        var (min, max) = (box.min, box.max);
        return [min.XZ(), new float3(min.x, 0f, max.y), max.XZ(), new float3(max.x, 0f, min.y), min.XZ()];
    }

    sealed class PointsRenderer : Renderer
    {
        static readonly Color free = Color.Hex("3E8F45"),
            hit = Color.Hex("DC3A30");

        public QuadTreeTest test = null!;

        protected override bool isTransparent => false;

        protected override void GetReach(out float3 center, out float radius) => (center, radius) = (float3.zero, bounds.extents.length);

        protected override void Draw(DrawContext context)
        {
            foreach (var element in test.elements)
                Add(context, element.pos.XZ(), 2f, free);
            foreach (var element in test.found)
                Add(context, element.pos.XZ(0.1f), 4f, hit);
        }

        static void Add(DrawContext context, float3 at, float size, Color color)
        {
            var drawing = Engine.current.drawing;
            context.meshes.Add(drawing.meshes.plane, drawing.materials.unlit, float4x4.Trs(at, quaternion.identity, new float3(size)), color);
        }
    }
}
