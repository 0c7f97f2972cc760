using System.Runtime.InteropServices;
using Hollin;

namespace Orrery.Console;

/// <summary>A path on the gallery's tilemap, made of three pieces that are rotated to fit.</summary>
static class GalleryPath
{
    const int size = 8;
    const uint grass = 0xFF669C8C,
        slab = 0xFF93ADBD;

    public static RuleTile Create() =>
        new()
        {
            sprite = Piece("alone"),
            rules =
            [
                Rule("?#?" + ".?#" + "?.?", Piece("corner", right: true, up: true)),
                Rule("?.?" + "#?#" + "?.?", Piece("straight", right: true, left: true)),
                Rule("?.?" + ".?#" + "?.?", Piece("end", right: true)),
            ],
        };

    static TileRule Rule(string pattern, Sprite sprite) =>
        new()
        {
            pattern = pattern,
            symmetry = RuleSymmetry.Rotated,
            sprites = [sprite],
        };

    static Sprite Piece(string name, bool right = false, bool up = false, bool left = false)
    {
        var pixels = new uint[size * size];
        for (int i = 0; i < pixels.Length; i++)
        {
            int x = i % size,
                y = i / size;
            bool isAcross = x is >= 2 and < 6,
                isAlong = y is >= 2 and < 6;
            bool isPath = isAcross && isAlong || isAlong && (right && x >= 6 || left && x < 2) || isAcross && up && y < 2;
            pixels[i] = isPath ? slab : grass;
        }
        return new Sprite(
            new Texture(size, size, MemoryMarshal.AsBytes(pixels.AsSpan()), options: TextureOptions.None, name: name),
            pixelsPerUnit: size,
            name: name
        );
    }
}
