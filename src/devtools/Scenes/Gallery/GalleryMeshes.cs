using Hollin;

namespace Orrery.Console;

/// <summary>Shows meshes in all materials, sprites that lie, stand and face the camera, and a tilemap.</summary>
static class GalleryMeshes
{
    public static void Fill(float z)
    {
        var (meshes, materials) = (Engine.current.drawing.meshes, Engine.current.drawing.materials);
        var pattern = Pattern();
        var sprite = new Sprite(pattern, pixelsPerUnit: 2f);
        GalleryShelf.Fill(
            z,
            ("Lit mesh", at => AddMesh(at, meshes.box, materials.lit, "2E8BFF")),
            ("Unlit mesh", at => AddMesh(at, meshes.box, materials.unlit, "7FBA0C")),
            ("Textured mesh", at => AddMesh(at, meshes.ball, Textured(pattern), "FFFFFF")),
            ("Flat sprite", at => AddSprite(at, sprite, quaternion.Euler(90f, 0f, 0f))),
            ("Standing sprite", at => AddSprite(at, sprite, quaternion.identity)),
            ("Facing sprite", at => AddSprite(at, sprite, quaternion.identity).facesCamera = true),
            ("Rule tiles", AddTiles)
        );
    }

    static void AddMesh(float3 at, Mesh mesh, Material material, string color)
    {
        var prop = new Sceneprop(mesh.name) { position = at + float3.up, localScale = new float3(3.5f) };
        prop.Add<MeshRenderer>(r => (r.mesh, r.material, r.color) = (mesh, material, Color.Hex(color)));
        prop.Add<Rotation>(static r => (r.axis, r.speed) = (Rotation.Axis.Y, 40f));
    }

    static SpriteRenderer AddSprite(float3 at, Sprite sprite, quaternion rotation) =>
        new Sceneprop("Sprite") { position = at + float3.up, localRotation = rotation }.Add<SpriteRenderer>(r => r.sprite = sprite);

    static void AddTiles(float3 at)
    {
        var prop = new Sceneprop("Tiles") { position = at - new float3(5f, 0f, 3f) };
        prop.Add<GridLayout>(static l => l.cellSize = new float3(2f));
        var map = prop.Add<Tilemap>();
        prop.Add<TilemapRenderer>();
        var (grass, path) = (new Tile { color = Color.Hex("8C9C66") }, GalleryPath.Create());
        map.SetBlock(new CellBox(int3.zero, new int3(5, 3, 1)), [path, grass, path, path, path, path, grass, path, grass, path, path, path, path, grass, path]);
    }

    static Material Textured(Texture pattern)
    {
        var material = Engine.current.drawing.materials.textured.Clone();
        material.values.Set("picture", pattern);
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
