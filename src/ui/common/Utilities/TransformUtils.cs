using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

public static class TransformUtils
{
    /// <summary>Fills the parent with the part.</summary>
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
    /// <summary>Whether the part, or a child, is topmost under the pointer.</summary>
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

    /// <summary>Like the one above, for the first, second ... finger in the frame of its touch, or else for the mouse.</summary>
    public static bool IsPointerOverUI(int pointerIndex, Part part)
    {
        var touches = Engine.current.input.touches;
        if (touches.Count <= pointerIndex)
            return IsPointerOverUIObject(Pointer.Mouse, part);
        return touches[pointerIndex].phase == TouchPhase.Began && IsPointerOverUIObject(touches[pointerIndex].fingerId, part);
    }
}

/// <summary>Caches a look for each pair of colours.</summary>
/// <param name="source">Creates it from two colours.</param>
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
