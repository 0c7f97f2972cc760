namespace Hollin;

/// <summary>A part of a texture with a size in the world. Compared by reference.</summary>
public sealed class Sprite : IAsset
{
    /// <param name="part">In pixels from the upper left corner. By default the whole texture.</param>
    /// <param name="pivot">The point at the object's position, from (0, 0) at the lower left to (1, 1). By default the centre.</param>
    public Sprite(Texture texture, Rect? part = null, float pixelsPerUnit = 64f, float2? pivot = null, string name = "")
    {
        this.name = name;
        this.texture = texture;
        this.part = part ?? new Rect(0, 0, texture.width, texture.height);
        this.pivot = pivot ?? new float2(0.5f, 0.5f);
        size = this.part.size / pixelsPerUnit;
    }

    public string name { get; }
    public Texture texture { get; }
    public Rect part { get; }
    public float2 pivot { get; }

    /// <summary>Width and height in units.</summary>
    public float2 size { get; }
}
