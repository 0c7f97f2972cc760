namespace Hollin.Look;

/// <summary>
/// The view of all passes: without perspective, with world x to the right, so projecting a point takes two sums. Heights in the picture are measured
/// along <see cref="up"/>.
/// </summary>
readonly record struct PictureView(float3 up, float3 forward, float2 centre, float2 half)
{
    // Depth 0 to 1 covers this many units along the camera's direction, on either side of the world's middle.
    public const float depthRange = 300f;

    public static PictureView Of(Camera camera)
    {
        var (up, position) = (camera.up, camera.prop.position);
        float halfHeight = camera.halfHeight;
        return new PictureView(up, camera.forward, new float2(position.x, math.dot(position, up)), new float2(halfHeight * camera.aspect, halfHeight));
    }

    /// <param name="pitch">Degrees that the camera looks down.</param>
    public static PictureView From(float pitch, float2 centre, float2 half)
    {
        float sin = math.sin(pitch * math.degToRad),
            cos = math.cos(pitch * math.degToRad);
        return new PictureView(new float3(0, cos, sin), new float3(0, -sin, cos), centre, half);
    }

    /// <summary>The height in the picture of ground that is one unit deep.</summary>
    public float groundSlope => up.z;

    /// <summary>The visible ground: x, and z as y.</summary>
    public Rect ground => new(centre.x - half.x, (centre.y - half.y) / groundSlope, half.x * 2f, half.y * 2f / groundSlope);

    /// <summary>The ground hidden by a thing that extends this far from a point, in the picture's plane.</summary>
    /// <param name="min">To the left, and down.</param>
    /// <param name="max">To the right, and up.</param>
    public Rect GroundBehind(float3 point, float2 min, float2 max)
    {
        var at = PlaneOf(point);
        return Rect.FromEdges(at.x - min.x, (at.y - min.y) / groundSlope, at.x + max.x, (at.y + max.y) / groundSlope);
    }

    /// <summary>Where a piece of ground lies in a picture of this size, from its upper left corner.</summary>
    public Rect PixelsOf(Rect area, int2 size)
    {
        var scale = new float2(size.x, size.y) / (half * 2f);
        float left = (area.x - centre.x + half.x) * scale.x,
            top = (centre.y + half.y - area.yMax * groundSlope) * scale.y;
        return new Rect(left, top, area.width * scale.x, area.height * groundSlope * scale.y);
    }

    /// <summary>Where a point lies in the picture's own plane, in units.</summary>
    public float2 PlaneOf(float3 point) => new(point.x, math.dot(point, up));

    /// <summary>Whether a ball of this size can be seen.</summary>
    public bool Sees(float3 point, float radius)
    {
        var p = PlaneOf(point) - centre;
        return math.abs(p.x) < half.x + radius && math.abs(p.y) < half.y + radius;
    }
}
