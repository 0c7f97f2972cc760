using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Makes people in pictures look at the pointer.</summary>
static class PointerGaze
{
    // Eyes move in small steps, since each redraws the picture.
    const float steps = 5;

    /// <param name="eyes">Where in the picture they are: (0, 0) is its upper left corner, (1, 1) the lower right one.</param>
    /// <param name="distance">From the eyes to the pointer, in picture heights.</param>
    /// <returns>See <see cref="Hollin.Look.Expression.gaze"/>.</returns>
    public static float2 From(Part picture, float2 eyes, out float distance)
    {
        var way = (picture.FromScreen(Engine.current.input.mousePosition / ScreenStack.current.PixelsPerUnit) - picture.Size * eyes) / picture.Size.y;
        distance = way.length;
        var gaze = way / math.max(0.5f, distance);
        return new float2(MathF.Round(gaze.x * steps), -MathF.Round(gaze.y * steps)) / steps;
    }
}
