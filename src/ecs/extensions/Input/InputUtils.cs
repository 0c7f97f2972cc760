using Hollin;

namespace Loam.ECS;

/// <summary>Access to fingers, or to mouse buttons if there are none. Pointer 0 is the first finger or the left button.</summary>
public static class InputUtils
{
    static InputState input => Engine.current.input;

    public static int GetPointersCount() => input.touches.Count;

    /// <summary>In pixels from the window's upper left corner.</summary>
    public static float2 GetPointerPosition(int index) => input.PointerPosition(index);

    public static bool IsPointerDown(int index) => input.PointerDown(index);

    public static bool IsPointerUp(int index) => input.PointerUp(index);

    public static bool IsPointerPressed(int index) => input.PointerHeld(index);

    /// <summary>The interface covers the position of the pointer, or did so until this frame's press closed it.</summary>
    public static bool IsPointerOverUI(int index) => input.uiTookPress || input.uiHit(GetPointerPosition(index));
}
