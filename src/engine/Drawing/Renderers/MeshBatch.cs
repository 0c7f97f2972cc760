using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>Collects meshes and draws them in their order. Consecutive ones with the same mesh and material are drawn in one call.</summary>
public sealed class MeshBatch : IDisposable
{
    [StructLayout(LayoutKind.Sequential)]
    struct Instance
    {
        public float4 rowX,
            rowY,
            rowZ;
        public Color tint;
    }

    readonly record struct Run(Mesh mesh, Material material, ShaderValues? values, int first);

    readonly VertexBuffer buffer = new(VertexLayout.From(6, VertexFormat.Float4, VertexFormat.Float4, VertexFormat.Float4, VertexFormat.Float4));
    readonly List<Run> runs = [];
    Instance[] instances = new Instance[64];
    int count;

    /// <param name="values">The values of a single renderer. Its meshes are drawn in a separate call.</param>
    public void Add(Mesh mesh, Material material, in float4x4 transform, Color tint, ShaderValues? values = null)
    {
        if (values is { isEmpty: true })
            values = null;
        if (runs.Count == 0 || runs[^1] is var last && (last.mesh != mesh || last.material != material || last.values != values))
            runs.Add(new Run(mesh, material, values, count));
        if (count == instances.Length)
            Array.Resize(ref instances, count * 2);
        ref var instance = ref instances[count++];
        instance.rowX = new float4(transform.c0.x, transform.c1.x, transform.c2.x, transform.c3.x);
        instance.rowY = new float4(transform.c0.y, transform.c1.y, transform.c2.y, transform.c3.y);
        instance.rowZ = new float4(transform.c0.z, transform.c1.z, transform.c2.z, transform.c3.z);
        instance.tint = tint;
    }

    public void Flush(IGpu gpu, in float4x4 viewProjection)
    {
        if (count == 0)
            return;
        buffer.Write<Instance>(instances.AsSpan(0, count));
        for (int i = 0; i < runs.Count; i++)
        {
            var (mesh, material, values, first) = runs[i];
            int end = i + 1 < runs.Count ? runs[i + 1].first : count;
            material.shader.Set("viewProjection", viewProjection);
            material.values.ApplyTo(material.shader);
            values?.ApplyTo(material.shader);
            gpu.DrawInstances(material.shader, mesh, buffer, material.state, first, end - first);
            values?.ResetExcept(material.shader, material.values);
        }
        runs.Clear();
        count = 0;
    }

    public void Dispose() => buffer.Dispose();
}
