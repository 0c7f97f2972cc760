namespace Hollin;

/// <summary>Everything that renderers need to draw the picture of one camera.</summary>
public sealed class DrawContext : IDisposable
{
    readonly QuadBatch quadBatch = new();
    readonly MeshBatch meshBatch = new();
    bool isDrawingMeshes;
    float3 position;
    float halfWidth,
        halfHeight,
        slopeX,
        slopeY,
        near,
        far;

    internal DrawContext(IGpu gpu) => this.gpu = gpu;

    public IGpu gpu { get; }
    public Camera camera { get; private set; } = null!;
    public float4x4 viewProjection { get; private set; }

    /// <summary>The camera's directions in world space.</summary>
    public float3 right { get; private set; }

    /// <inheritdoc cref="right"/>
    public float3 up { get; private set; }

    /// <inheritdoc cref="right"/>
    public float3 forward { get; private set; }

    /// <summary>Collects quads in world space. Draws the collected meshes first, to keep the order.</summary>
    public QuadBatch quads
    {
        get
        {
            if (isDrawingMeshes)
                meshBatch.Flush(gpu, viewProjection);
            isDrawingMeshes = false;
            return quadBatch;
        }
    }

    /// <summary>Collects meshes. Draws the collected quads first, to keep the order.</summary>
    public MeshBatch meshes
    {
        get
        {
            if (!isDrawingMeshes)
                quadBatch.End();
            isDrawingMeshes = true;
            return meshBatch;
        }
    }

    /// <summary>Whether a sphere in the world may be visible.</summary>
    public bool Sees(float3 center, float radius)
    {
        var to = center - position;
        float z = math.dot(to, forward);
        if (z < near - radius || z > far + radius)
            return false;
        // With perspective, the picture widens with the distance, and the sphere reaches farther along its slanted sides.
        float depth = math.max(z, 0f);
        return math.abs(math.dot(to, right)) <= halfWidth + depth * slopeX + radius * (1f + slopeX)
            && math.abs(math.dot(to, up)) <= halfHeight + depth * slopeY + radius * (1f + slopeY);
    }

    /// <summary>Distance from the camera in its direction.</summary>
    public float DepthOf(float3 point) => math.dot(point - position, forward);

    /// <summary>Pixels per unit at this point.</summary>
    public float PixelsPerUnitAt(float3 point)
    {
        float halfSeen = camera.isOrthographic ? halfHeight : math.max(near, DepthOf(point)) * slopeY;
        return camera.pixelSize.y * 0.5f / halfSeen;
    }

    public void Dispose()
    {
        quadBatch.Dispose();
        meshBatch.Dispose();
    }

    internal void Begin(Camera camera, in DrawState quads)
    {
        this.camera = camera;
        right = camera.right;
        up = camera.up;
        forward = camera.forward;
        position = camera.prop.position;
        (near, far) = (camera.near, camera.far);
        viewProjection = camera.viewProjection;
        float aspect = camera.aspect;
        float slope = camera.isOrthographic ? 0f : math.tan(camera.fieldOfView * 0.5f * math.degToRad);
        (slopeX, slopeY) = (slope * aspect, slope);
        (halfWidth, halfHeight) = camera.isOrthographic ? (camera.halfHeight * aspect, camera.halfHeight) : (0f, 0f);
        quadBatch.Begin(viewProjection, quads);
    }

    internal void End()
    {
        quadBatch.End();
        meshBatch.Flush(gpu, viewProjection);
    }
}
