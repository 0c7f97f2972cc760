namespace Orrery.Views;

/// <summary>Shapes for line renderers, and small things that views need.</summary>
public static class ViewUtils
{
    /// <param name="size">From the middle to the edges.</param>
    public static void DrawBox(LineRenderer lineRenderer, float3 center, float3 size) =>
        lineRenderer.SetPositions([
            center + new float3(size.x, 0f, size.z),
            center + new float3(size.x, 0f, -size.z),
            center + new float3(-size.x, 0f, -size.z),
            center + new float3(-size.x, 0f, size.z),
        ]);

    /// <summary>A circle on the ground.</summary>
    public static void DrawRange(LineRenderer lineRenderer, float3 center, float range, int segments)
    {
        Span<float3> points = stackalloc float3[segments];
        for (int i = 0; i < segments; i++)
        {
            float angle = 2f * math.PI / segments * i;
            points[i] = center + new float3(math.sin(angle) * range, 0f, math.cos(angle) * range);
        }
        lineRenderer.SetPositions(points);
    }

    /// <summary>The place of one of several things on an arc.</summary>
    /// <param name="angle">Degrees over which they are spread.</param>
    public static float2 ArrangeByCircle(int iteration, int count, float angle, float radiusX, float radiusY, float startAngle)
    {
        float a = angle * math.degToRad / count * iteration + startAngle * math.degToRad;
        return new float2(math.sin(a) * radiusX, math.cos(a) * radiusY);
    }

    /// <summary>Whether the view still shows its entity.</summary>
    public static bool CheckEntity(ScenescriptView view) => view.entity.IsAlive() && view.entity.Read<ViewComponent>().viewInfo == view.info;
}
