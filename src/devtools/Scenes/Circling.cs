using Hollin;

namespace Orrery.Console;

/// <summary>Moves its object in circles around a point.</summary>
public sealed class Circling : Scenescript
{
    public float3 center;
    public float radius = 1f;
    public float turnsPerSecond = 0.5f;
    float turns;

    protected override void OnUpdate(float delta)
    {
        turns += turnsPerSecond * delta;
        var (sin, cos) = MathF.SinCos(turns * 2f * MathF.PI);
        prop.position = center + new float3(cos, 0f, sin) * radius;
    }
}
