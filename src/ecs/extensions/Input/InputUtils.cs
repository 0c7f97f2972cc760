using Hollin;

namespace Loam.ECS;

/// <summary>Fingers, or mouse buttons where there are none: pointer 0 is the first finger or the left button.</summary>
public static class InputUtils
{
    static InputState input => Engine.current.input;

    public static int GetPointersCount() => input.touches.Count;

    /// <summary>Pixels from the window's top left corner.</summary>
    public static float2 GetPointerPosition(int index) => input.PointerPosition(index);

    public static bool IsPointerDown(int index) => input.PointerDown(index);

    public static bool IsPointerUp(int index) => input.PointerUp(index);

    public static bool IsPointerPressed(int index) => input.PointerHeld(index);

    /// <summary>Something of the interface lies under the pointer, or lay there until this frame's press closed it.</summary>
    public static bool IsPointerOverUI(int index) => input.uiTookPress || input.uiHit(GetPointerPosition(index));
}
