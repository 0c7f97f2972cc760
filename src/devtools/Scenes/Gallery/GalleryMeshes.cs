using Hollin;

namespace Orrery.Console;

/// <summary>Meshes in all materials, and sprites flat, standing and facing the camera.</summary>
static class GalleryMeshes
{
    public static void Fill()
    {
        var (meshes, materials) = (Engine.current.drawing.meshes, Engine.current.drawing.materials);
        Place(meshes.box, -16f, materials.lit, "2E8BFF");
        Place(meshes.ball, -13f, materials.lit, "DC3A30");
        Place(meshes.box, -10f, materials.unlit, "7FBA0C");
        Place(meshes.ball, -7f, Checked(), "FFFFFF");

        var sprite = new Sprite(Pattern(), pixelsPerUnit: 4f);
        AddSprite("Flat", sprite, -3f, quaternion.Euler(90f, 0f, 0f));
        AddSprite("Standing", sprite, 0f, quaternion.identity);
        AddSprite("Facing the camera", sprite, 3f, quaternion.identity).facesCamera = true;
    }

    static void Place(Mesh mesh, float x, Material material, string color)
    {
        var prop = new Sceneprop(mesh.name) { position = new float3(x, 1f, 9f), localScale = new float3(2f) };
        prop.Add<MeshRenderer>(r => (r.mesh, r.material, r.color) = (mesh, material, Color.Hex(color)));
        prop.Add<Turning>();
    }

    static SpriteRenderer AddSprite(string name, Sprite sprite, float x, quaternion rotation)
        => new Sceneprop(name) { position = new float3(x, 1f, 9f), localRotation = rotation }.Add<SpriteRenderer>(r => r.sprite = sprite);

    static Material Checked()
    {
        var material = Engine.current.drawing.materials.textured.Clone();
        material.values.Set("picture", Pattern());
        return material;
    }

    static Texture Pattern()
    {
        const int size = 8;
        var pixels = new uint[size * size];
        for (int i = 0; i < pixels.Length; i++)
            pixels[i] = (i % size / 2 + i / size / 2) % 2 == 0 ? 0xFFC6E1EF : 0xFF3AA2DD;
        return new Texture(size, size, System.Runtime.InteropServices.MemoryMarshal.AsBytes(pixels.AsSpan()), options: TextureOptions.None, name: "pattern");
    }
}
