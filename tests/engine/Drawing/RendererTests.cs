namespace Hollin.Tests;

public sealed class RendererTests : IDisposable
{
    readonly Engine engine = new();
    readonly HeadlessGpu gpu;
    readonly Camera camera;

    public RendererTests()
    {
        gpu = (HeadlessGpu)engine.gpu;
        camera = new Sceneprop("camera") { position = new float3(0f, 0f, -50f) }.Add<Camera>();
    }

    public void Dispose() => engine.Dispose();

    [Fact]
    public void NeighboursWithOneMeshAndMaterialGoInOneCall()
    {
        var (box, ball) = (engine.drawing.meshes.box, engine.drawing.meshes.ball);
        for (int i = 0; i < 10; i++)
            Add(i % 2 == 0 ? box : ball, new float3(i - 5f, 0f, 0f));
        Add(box, new float3(1f, 1f, 0f)).values.Set("glow", 1f);
        Add(box, new float3(500f, 0f, 0f));
        Add(box, new float3(0f, 2f, 0f)).prop.layer = 3;
        camera.layerMask = ~(1u << 3);

        var calls = Draw();
        Assert.Equal([("ball", 5), ("box", 1), ("box", 5)], calls.Select(c => (c.mesh, c.instances)).Order());
    }

    [Fact]
    public void TransparentMeshesAreDrawnLastBySortingOrderThenFromFarToNear()
    {
        var seeThrough = engine.drawing.materials.unlit.Clone();
        seeThrough.state = DrawState.transparent;
        Add(Named("near"), new float3(0f, 0f, -5f)).material = seeThrough;
        Add(Named("far"), new float3(0f, 0f, 5f)).material = seeThrough;
        var first = Add(Named("under"), new float3(0f, 0f, -9f));
        (first.material, first.sortingOrder) = (seeThrough, -1);
        Add(Named("solid"), new float3(0f, 0f, -9f)).sortingOrder = 5;

        Assert.Equal(["solid", "under", "far", "near"], Draw().Select(c => c.mesh));
    }

    // Meshes are bound again when the buffer's id changes, and drivers reuse freed ids at once.
    [Fact]
    public void AGrownBufferHasANewId()
    {
        using var mesh = new Mesh(VertexLayout.From(0, VertexFormat.Float2)).SetVertices<float2>([float2.zero]).SetIndices([0]);
        var (vertices, indices) = (mesh.vertices.id, mesh.indexBuffer);
        mesh.SetVertices<float2>([float2.zero, float2.zero]).SetIndices([0, 1, 0]);
        Assert.NotEqual(vertices, mesh.vertices.id);
        Assert.NotEqual(indices, mesh.indexBuffer);
    }

    [Fact]
    public void ASteadySceneAllocatesNothing()
    {
        for (int i = 0; i < 50; i++)
            Add(engine.drawing.meshes.box, new float3(i % 10 - 5f, i / 10, 0f));
        new Sceneprop("line").Add<LineRenderer>().SetPositions([float3.zero, float3.right, float3.up]);
        new Sceneprop("particles").Add<ParticleSystem>(p => p.settings.isLooping = true);
        for (int i = 0; i < 200; i++)
            engine.RunFrame(1f / 60f);
        Allocations.AssertNone(() =>
        {
            for (int i = 0; i < 50; i++)
                engine.RunFrame(1f / 60f);
        });
    }

    List<HeadlessGpu.DrawCall> Draw()
    {
        gpu.isRecording = true;
        engine.RunFrame(0.01f);
        return gpu.calls;
    }

    static Mesh Named(string name) =>
        new Mesh(MeshVertex.layout, name) { bounds = new Bounds(float3.zero, float3.one) }.SetVertices<MeshVertex>([new(), new(), new()]);

    static MeshRenderer Add(Mesh mesh, float3 at) => new Sceneprop(mesh.name) { position = at }.Add<MeshRenderer>(r => r.mesh = mesh);
}
