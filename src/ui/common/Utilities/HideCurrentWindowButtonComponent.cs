using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Closes the screen that contains it.</summary>
public sealed class HideCurrentWindowButtonComponent : Button
{
    Action? callback;

    public HideCurrentWindowButtonComponent()
        : base(icon: "ArrowLeftThick")
    {
        Pressed = Perform;
        AddModule(new AudioButtonComponentModule(InterfaceSounds.back));
    }

    /// <summary>Runs before the screen closes.</summary>
    public void SetAdditionalCallback(Action? additional) => callback = additional;

    public void ResetAdditionalCallback() => callback = null;

    void Perform()
    {
        callback?.Invoke();
        Screen?.Hide();
    }
}

/// <summary>As large as its content, but at least as large as its parent.</summary>
public sealed class ContentSizeFitterMinSize : Part
{
    public bool extendToFitParentIfSmaller
    {
        get;
        set
        {
            field = value;
            InvalidateLayout();
        }
    }

    /// <summary>Subtracted from the parent's size.</summary>
    public float2 extendSizeDelta
    {
        get;
        set
        {
            field = value;
            InvalidateLayout();
        }
    }

    protected override float2 MeasureContent(float2 room)
    {
        var content = base.MeasureContent(room);
        if (!extendToFitParentIfSmaller)
            return content;
        var least = room + Padding.Size - extendSizeDelta;
        return new float2(Larger(content.x, least.x - Padding.Size.x), Larger(content.y, least.y - Padding.Size.y));
    }

    static float Larger(float content, float least) => float.IsFinite(least) ? math.max(content, least) : content;
}
