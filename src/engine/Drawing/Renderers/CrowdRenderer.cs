/*
 * Keeps its own copy of the place matrices and adds the mesh to the context's batch once for each
 * place that the camera may see. The whole crowd reports an unlimited reach, so the visibility
 * test happens for each place in Draw.
 */
namespace Hollin;

/// <summary>One mesh at many places in the world, without a scene object for each.</summary>
public sealed class CrowdRenderer : Renderer
{
    float4x4[] places = [];

    public Mesh? mesh { get; set; }
    public int count { get; private set; }

    /// <summary>Copies the places. They don't move along with the object.</summary>
    public void SetPlaces(ReadOnlySpan<float4x4> newPlaces)
    {
        // The array only grows, so entries from count onwards can be left over from a longer
        // crowd.
        if (places.Length < newPlaces.Length)
            places = new float4x4[newPlaces.Length];
        newPlaces.CopyTo(places);
        count = newPlaces.Length;
    }

    protected internal override Material usualMaterial => Engine.current.drawing.materials.lit;

    protected internal override void GetReach(out float3 center, out float radius) => (center, radius) = (prop.position, float.MaxValue);

    protected internal override void Draw(DrawContext context)
    {
        if (mesh == null)
            return;
        // Radius around the mesh's origin, not its centre, so it holds for any rotation of a
        // place.
        float reach = mesh.bounds.center.length + mesh.bounds.extents.length;
        var meshes = context.meshes;
        var values = valuesOrNone;
        foreach (ref readonly var place in places.AsSpan(0, count))
        {
            // The columns' lengths are the scales of the axes. The largest keeps the sphere big
            // enough: scales of 1, 3 and 1 with a reach of 2 give 6.
            float largest = math.max(place.c0.xyz.length, math.max(place.c1.xyz.length, place.c2.xyz.length));
            // A mesh with zero bounds gives no usable sphere, so it is added untested.
            if (reach == 0f || context.Sees(place.translation, reach * largest))
                meshes.Add(mesh, material ?? usualMaterial, place, color, values);
        }
    }
}
