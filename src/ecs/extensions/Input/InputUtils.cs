using Hollin;

namespace Loam.ECS.Essentials.Input;

/// <summary>Fingers, or mouse buttons where there are none: pointer 0 is the first finger or the left button.</summary>
public static class InputUtils
{
    static InputState input => Engine.current.input;

    public static int GetPointersCount() => input.touches.Count;

    /// <summary>Pixels from the window's top left corner.</summary>
    public static float2 GetPointerPosition(int index) => TryGetTouch(index, out var touch) ? touch.position : input.mousePosition;

    /// <summary>Went down in this frame.</summary>
    public static bool IsPointerDown(int index) => TryGetTouch(index, out var touch) ? touch.phase == TouchPhase.Began : input.MouseDown(index);

    /// <summary>Went up in this frame.</summary>
    public static bool IsPointerUp(int index) =>
        TryGetTouch(index, out var touch) ? touch.phase is TouchPhase.Ended or TouchPhase.Cancelled : input.MouseUp(index);

    /// <summary>Is held down, and not since this frame only when it is a finger.</summary>
    public static bool IsPointerPressed(int index) =>
        TryGetTouch(index, out var touch) ? touch.phase is TouchPhase.Moved or TouchPhase.Stationary : input.MouseHeld(index);

    /// <summary>Something of the interface lies under the pointer. Fingers count only in the frame in which they go down.</summary>
    public static bool IsPointerOverUI(int index) =>
        (!TryGetTouch(index, out var touch) || touch.phase == TouchPhase.Began) && input.uiHit(GetPointerPosition(index));

    static bool TryGetTouch(int index, out Touch touch)
    {
        bool exists = index < input.touches.Count;
        touch = exists ? input.touches[index] : default;
        return exists;
    }
}
