using Hollin;

namespace Orrery.Console;

/// <summary>Rotates its object around the vertical axis.</summary>
public sealed class Turning : Scenescript
{
    public float degreesPerSecond = 40f;
    float degrees;

    protected override void OnUpdate(float delta)
    {
        degrees += degreesPerSecond * delta;
        prop.localRotation = quaternion.Euler(0f, degrees, 0f);
    }
}
