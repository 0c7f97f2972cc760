namespace Hollin;

/// <summary>
/// Looks in the direction of its object's z axis. Cameras draw in the order of <see cref="depth"/>, each over the picture of the previous ones. Screen
/// points are pixels from the upper left corner; viewport points go from (0, 0) at the lower left to (1, 1).
/// </summary>
public sealed class Camera : Scenescript
{
    public bool isOrthographic { get; set; } = true;

    /// <summary>Half of the picture's height in units. Only for an orthographic camera.</summary>
    public float halfHeight { get; set; } = 10f;

    /// <summary>The vertical angle in degrees. Only for a perspective camera.</summary>
    public float fieldOfView { get; set; } = 60f;

    public float near { get; set; } = 0.1f;
    public float far { get; set; } = 1000f;

    /// <summary>Cameras with a lower depth draw first.</summary>
    public float depth { get; set; }

    /// <summary>With bit n set, the camera draws objects on layer n.</summary>
    public uint layerMask { get; set; } = uint.MaxValue;

    /// <summary>Clears the picture before drawing. Null keeps what other cameras have drawn and only clears the depth.</summary>
    public Color? clearColor { get; set; } = Color.black;

    /// <summary>The target that the camera draws into; null for the window.</summary>
    public RenderTarget? target { get; set; }

    /// <summary>The picture is kept for the next frame, so it pays to detect changes.</summary>
    public bool keepsPicture { get; internal set; }

    /// <summary>The last picture is still there, so that only changes need drawing. Valid when <see cref="Preparing"/> is raised.</summary>
    public bool hasKeptPicture { get; internal set; }

    /// <summary>
    /// Set by a handler of <see cref="Preparing"/> if the camera still has its last picture: this frame only draws the areas of <see cref="changes"/> on
    /// top of it. Reset after each frame.
    /// </summary>
    public bool drawsOnKept { get; set; }

    /// <summary>In pixels from the picture's upper left corner.</summary>
    public ChangedAreas changes { get; } = new(maxAreas: 48);

    /// <summary>Raised before the camera's target is set, for passes that draw into other targets.</summary>
    public event Action<Camera>? Preparing;

    /// <summary>Raised when the target is set and cleared, before any renderer is drawn.</summary>
    public event Action<Camera>? BeforeDrawing;

    /// <summary>Raised when all renderers have been drawn.</summary>
    public event Action<Camera>? AfterDrawing;

    /// <summary>The picture's size in real pixels.</summary>
    public int2 pixelSize => target?.size ?? Engine.current.drawing.sceneSize;

    public float aspect => pixelSize.x / (float)Math.Max(1, pixelSize.y);

    public float3 right => prop.rotation * float3.right;
    public float3 up => prop.rotation * float3.up;
    public float3 forward => prop.rotation * float3.forward;

    /// <summary>Converts from world to camera space: x to the right, y up, z into the picture.</summary>
    public float4x4 view
    {
        get
        {
            var (r, u, f, p) = (right, up, forward, prop.position);
            return new float4x4(
                new float4(r.x, u.x, f.x, 0),
                new float4(r.y, u.y, f.y, 0),
                new float4(r.z, u.z, f.z, 0),
                new float4(-math.dot(r, p), -math.dot(u, p), -math.dot(f, p), 1)
            );
        }
    }

    /// <summary>Converts from camera space to OpenGL's clip space.</summary>
    public float4x4 projection
    {
        get
        {
            float span = far - near;
            if (isOrthographic)
                return new float4x4(
                    new float4(1f / (halfHeight * aspect), 0, 0, 0),
                    new float4(0, 1f / halfHeight, 0, 0),
                    new float4(0, 0, 2f / span, 0),
                    new float4(0, 0, -(far + near) / span, 1)
                );
            float scale = 1f / math.tan(fieldOfView * 0.5f * math.degToRad);
            return new float4x4(
                new float4(scale / aspect, 0, 0, 0),
                new float4(0, scale, 0, 0),
                new float4(0, 0, (far + near) / span, 1),
                new float4(0, 0, -2f * far * near / span, 0)
            );
        }
    }

    public float4x4 viewProjection => projection * view;

    /// <summary>Converts pixels of the window or target to viewport coordinates, from (0, 0) at the lower left to (1, 1).</summary>
    public float2 ScreenToViewport(float2 pixels)
    {
        var size = screenSize;
        return new float2(pixels.x / size.x, 1f - pixels.y / size.y);
    }

    public float2 ViewportToScreen(float2 point)
    {
        var size = screenSize;
        return new float2(point.x * size.x, (1f - point.y) * size.y);
    }

    /// <summary>x and y are viewport coordinates, z is the distance in the camera's direction, which is negative behind it.</summary>
    public float3 WorldToViewport(float3 point)
    {
        var seen = view * new float4(point, 1);
        var clip = projection * seen;
        float w = clip.w == 0f ? 1e-6f : clip.w;
        return new float3(clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z);
    }

    public float2 WorldToScreen(float3 point)
    {
        var p = WorldToViewport(point);
        return ViewportToScreen(new float2(p.x, p.y));
    }

    public Ray ViewportToRay(float2 point)
    {
        float x = (point.x * 2f - 1f) * aspect,
            y = point.y * 2f - 1f;
        if (isOrthographic)
            return new Ray(prop.position + right * (x * halfHeight) + up * (y * halfHeight) + forward * near, forward);
        float slope = math.tan(fieldOfView * 0.5f * math.degToRad);
        var direction = math.normalize(forward + right * (x * slope) + up * (y * slope));
        return new Ray(prop.position, direction);
    }

    /// <summary>The ray through a pixel, to find what is under the pointer.</summary>
    public Ray ScreenToRay(float2 pixels) => ViewportToRay(ScreenToViewport(pixels));

    /// <summary>Draws immediately instead of in the next frame, for pictures that are only drawn once. Also works for a disabled camera.</summary>
    public void Draw() => Engine.current.drawing.Draw(this);

    internal void RaisePreparing() => Preparing?.Invoke(this);

    internal void RaiseBeforeDrawing() => BeforeDrawing?.Invoke(this);

    internal void RaiseAfterDrawing() => AfterDrawing?.Invoke(this);

    protected internal override void OnEnabled() => Engine.current.drawing.Add(this);

    protected internal override void OnDisabled() => Engine.current.drawing.Remove(this);

    int2 screenSize => target?.size ?? Engine.current.gpu.screenSize;
}
