using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Reacts to a press or release outside of its part.</summary>
public abstract class OutsidePressModule : PartModule
{
    /// <summary>Counts the press, not the release.</summary>
    public bool usePointerDown { get; init; }

    /// <summary>Enlarges the part's area.</summary>
    public Edges padding { get; init; }

    protected abstract void OnOutside();

    protected override void OnShowBegin()
    {
        if (usePointerDown)
            ScreenStack.current.PointerDown += Test;
        else
            ScreenStack.current.PointerUp += Test;
    }

    protected override void OnHideBegin()
    {
        ScreenStack.current.PointerDown -= Test;
        ScreenStack.current.PointerUp -= Test;
    }

    void Test(float2 at)
    {
        var area = new Rect(-padding.Left, -padding.Top, Part.Size.x + padding.Size.x, Part.Size.y + padding.Size.y);
        if (!area.Contains(Part.FromScreen(at)))
            OnOutside();
    }
}

/// <summary>Switches a checkbox off after a press elsewhere.</summary>
public sealed class CheckboxAutoUncheckComponentModule : OutsidePressModule
{
    protected override void OnOutside()
    {
        if (Part is Toggle { IsOn: true } checkbox)
            checkbox.IsOn = false;
    }
}

/// <summary>Hides a hint after a press elsewhere.</summary>
public sealed class HintComponentModule(Part hint) : OutsidePressModule
{
    protected override void OnOutside() => hint.Hide();
}
