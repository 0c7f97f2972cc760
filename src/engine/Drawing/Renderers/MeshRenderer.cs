namespace Hollin;

/// <summary>
/// Draws a mesh with the object's transform. Renderers with the same mesh and material, and without values of their own, are drawn in one call.
/// </summary>
public sealed class MeshRenderer : Renderer
{
    public Mesh? mesh { get; set; }

    protected internal override Material defaultMaterial => Engine.current.drawing.materials.lit;

    protected internal override int groupNumber => ((material ?? defaultMaterial).number & 0xFFF) << 12 | (mesh?.number ?? 0) & 0xFFF;

    protected internal override void GetReach(out float3 center, out float radius)
    {
        var bounds = mesh?.bounds ?? default;
        center = prop.localToWorld.TransformPoint(bounds.center);
        var scale = prop.worldScale;
        float largest = math.max(math.abs(scale.x), math.max(math.abs(scale.y), math.abs(scale.z)));
        radius = bounds == default ? float.MaxValue : bounds.extents.length * largest;
    }

    protected internal override void Draw(DrawContext context)
    {
        if (mesh != null)
            context.meshes.Add(mesh, material ?? defaultMaterial, prop.localToWorld, color, valuesOrNone);
    }
}
