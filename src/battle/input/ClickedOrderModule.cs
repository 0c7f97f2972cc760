namespace Orrery.Views;

/// <summary>Notices players who click a unit, and then a place with the right button. They expect that the unit goes there, but that takes a drag.</summary>
public sealed class ClickedOrderModule : CommandModule
{
    // The click may be the first half of a double click, which sends all units.
    const double secondsForDoubleClick = 0.5;

    double clickedAt = double.PositiveInfinity;
    bool wasNoticed;

    /// <summary>Raised once in a battle.</summary>
    public event Action? onNoticed;

    static double now => Engine.current.time.unscaledNow;

    protected override void ReadPointers()
    {
        if (wasNoticed || isTouch)
            return;
        if (world.GetMarker(out InputPointerClick click))
            clickedAt = IsOrder(click) ? now : double.PositiveInfinity;
        if (now - clickedAt < secondsForDoubleClick)
            return;
        wasNoticed = true;
        onNoticed?.Invoke();
    }

    bool IsOrder(in InputPointerClick click) =>
        click.data.pointerId == InputFeature.UNIT_SELECT_POINTER_ID
        && world.GetModule<SelectUnitsModule>()!.isUnitClicked
        && !world.GetMarker(out InputPointerDoubleClick _);
}
