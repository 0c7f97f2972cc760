namespace Hollin.Screens;

/// <summary>A control that acts when the pointer is pressed and released over it.</summary>
public abstract class Pressable : Control
{
    /// <summary>The action of a press. Tests and other code can call it too.</summary>
    public abstract void Press();

    protected internal override void UseByKey() => Press();

    protected internal override void OnPointerUp(Pointer pointer, bool isInside)
    {
        bool wasPressed = IsPressed;
        base.OnPointerUp(pointer, isInside);
        if (wasPressed && isInside)
            Press();
    }
}
