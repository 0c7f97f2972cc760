using Hollin;
using Hollin.Look;
using Hollin.Modelling;

namespace Orrery.Console;

public enum UnitMaterial
{
    /// <summary>Colours without light.</summary>
    Unlit,

    /// <summary>One light, computed per vertex.</summary>
    MobileDiffuse,

    /// <summary>The battle's own material, with shadow, lamps, rim light and animation.</summary>
    Standard,
}

/// <summary>A figure of the graphics test. The cheaper materials draw the same model as an ordinary mesh.</summary>
public sealed class GraphicsTestUnit : Scenescript
{
    static readonly Dictionary<(ModelAsset model, int side), Mesh> plainMeshes = [];

    Figure figure = null!;
    MeshRenderer plain = null!;
    Color sideColor;

    public void SetModel(BattlePicture picture, string model, int side)
    {
        figure = picture.Add($"fighters/{model}");
        (figure.position, figure.side) = (prop.position, side);
        figure.yaw = Engine.current.random.Range(0f, MathF.Tau);
        sideColor = picture.sideColors[side];
        plain = prop.Add<MeshRenderer>();
        prop.localScale = new float3(figure.model.size);
    }

    public void SetMaterial(UnitMaterial material)
    {
        var materials = Engine.current.drawing.materials;
        figure.isHidden = material != UnitMaterial.Standard;
        plain.enabled = figure.isHidden;
        if (!plain.enabled)
            return;
        plain.mesh = PlainMesh();
        plain.material = material == UnitMaterial.Unlit ? materials.unlit : materials.lit;
    }

    /// <summary>Walks in a small circle, so that no picture can be reused.</summary>
    public void Walk(float delta)
    {
        figure.yaw += delta;
        figure.walk = 1f;
        figure.position += new float3(MathF.Sin(figure.yaw), 0f, MathF.Cos(figure.yaw)) * delta;
        if (plain.enabled)
            prop.SetPositionAndRotation(figure.position, quaternion.Euler(0f, figure.yaw * math.radToDeg, 0f));
    }

    protected override void OnDestroyed() => figure.Remove();

    Mesh PlainMesh()
    {
        var key = (figure.model, figure.side);
        if (plainMeshes.TryGetValue(key, out var mesh) && mesh.vertices.id != 0)
            return mesh;
        var built = figure.model.Build();
        var vertices = built.vertices.Select(v => new MeshVertex(v.position, v.normal, default, ColorOf(v))).ToArray();
        return plainMeshes[key] = new Mesh(MeshVertex.layout, figure.model.name) { bounds = built.bounds }
            .SetVertices<MeshVertex>(vertices)
            .SetIndices(built.indices);
    }

    uint ColorOf(in ModelVertex v)
    {
        var own = new Color(v.red / 255f, v.green / 255f, v.blue / 255f);
        return QuadBatch.Pack(Color.Lerp(own, sideColor * (own.r * 1.25f), v.side / 255f).WithAlpha(1f));
    }
}
