namespace Hollin;

/// <summary>What a renderer draws with while one camera makes its picture.</summary>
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

    /// <summary>The camera's directions in the world.</summary>
    public float3 right { get; private set; }

    /// <inheritdoc cref="right"/>
    public float3 up { get; private set; }

    /// <inheritdoc cref="right"/>
    public float3 forward { get; private set; }

    /// <summary>For quads in the world. Draws what was collected as meshes first, so that the order holds.</summary>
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

    /// <summary>For placed meshes. Draws what was collected as quads first.</summary>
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

    /// <summary>Whether a ball in the world may show in the picture.</summary>
    public bool Sees(float3 center, float radius)
    {
        var to = center - position;
        float z = math.dot(to, forward);
        if (z < near - radius || z > far + radius)
            return false;
        // In perspective the picture widens with the distance; the ball reaches further along its slanted sides.
        float depth = math.max(z, 0f);
        return math.abs(math.dot(to, right)) <= halfWidth + depth * slopeX + radius * (1f + slopeX)
            && math.abs(math.dot(to, up)) <= halfHeight + depth * slopeY + radius * (1f + slopeY);
    }

    /// <summary>Distance into the picture.</summary>
    public float DepthOf(float3 point) => math.dot(point - position, forward);

    /// <summary>How many real pixels a unit takes up there.</summary>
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
