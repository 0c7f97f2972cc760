using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

public static class TransformUtils
{
    /// <summary>The part takes all the room of its parent.</summary>
    public static void FillParent(Part rect)
    {
        rect.Width = Length.Fill;
        rect.Height = Length.Fill;
        rect.Margin = 0;
        rect.Offset = float2.zero;
    }
}

public static class InputUtilsExt
{
    /// <summary>The topmost thing under the mouse or the finger is this part, or lies in it.</summary>
    /// <param name="pointerId"><see cref="Pointer.Mouse"/>, or a finger's number.</param>
    public static bool IsPointerOverUIObject(int pointerId, Part part)
    {
        var input = Engine.current.input;
        var at = input.mousePosition;
        foreach (var touch in input.touches)
            if (touch.fingerId == pointerId)
                at = touch.position;
        return ScreenStack.current.PartAt(at / ScreenStack.current.PixelsPerUnit)?.IsIn(part) == true;
    }

    /// <summary>The same for the first, second ... finger, in the frame in which it comes down; without fingers for the mouse.</summary>
    public static bool IsPointerOverUI(int pointerIndex, Part part)
    {
        var touches = Engine.current.input.touches;
        if (touches.Count <= pointerIndex)
            return IsPointerOverUIObject(Pointer.Mouse, part);
        return touches[pointerIndex].phase == TouchPhase.Began && IsPointerOverUIObject(touches[pointerIndex].fingerId, part);
    }
}

/// <summary>Keeps one look for each pair of colours.</summary>
/// <param name="source">Makes it, from the first colour to the second.</param>
public sealed class GradientMaterialsCache(Func<Color, Color, Look> source)
{
    readonly Dictionary<(Color start, Color end), Look> cachedGradientMaterials = [];

    public Look Get(Color start, Color end)
    {
        if (!cachedGradientMaterials.TryGetValue((start, end), out var look))
            cachedGradientMaterials[(start, end)] = look = source(start, end);
        return look;
    }
}
