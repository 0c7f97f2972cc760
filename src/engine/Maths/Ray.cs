namespace Hollin;

/// <summary>A ray. The direction has length 1.</summary>
public readonly record struct Ray(float3 origin, float3 direction)
{
    public float3 At(float distance) => origin + direction * distance;

    /// <summary>The intersection with the horizontal plane at this height. False if the ray doesn't reach it.</summary>
    public bool HitsLevel(float y, out float3 point)
    {
        float distance = (y - origin.y) / direction.y;
        point = At(distance);
        return direction.y != 0f && distance >= 0f;
    }
}
