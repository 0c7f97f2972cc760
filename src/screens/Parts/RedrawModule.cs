using R3;

namespace Hollin.Screens;

/// <summary>
/// Draws what its part shows when it comes, and anew when something has changed: at the end of the frame, so that many
/// changes cost one drawing.
/// </summary>
/// <param name="redraw">Sets all that can change.</param>
public sealed class RedrawModule(Action redraw) : PartModule, IEachFrameLate
{
    bool isDue;

    /// <summary>Each change of the value draws anew, for as long as the part is shown. To be called in its OnShowBegin.</summary>
    public void Follow<T>(Observable<T> value) => Part.OwnWhileShown(value.Subscribe(_ => Request()));

    /// <summary>Something has changed.</summary>
    public void Request() => isDue = true;

    /// <summary>For whoever needs the result at once.</summary>
    public void Now()
    {
        isDue = false;
        redraw();
    }

    public void OnLateFrame(float seconds)
    {
        if (isDue)
            Now();
    }

    // The part has begun to follow its values by now; the first picture shows them.
    protected override void OnShowBegin() => OnLateFrame(0);
}
