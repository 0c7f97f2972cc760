namespace Hollin.Screens;

/// <summary>A control that acts when it is pressed and let go over itself.</summary>
public abstract class Pressable : Control
{
    /// <summary>What a press by the player does, also when it comes from a test or from code.</summary>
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
