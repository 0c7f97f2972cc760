using R3;

namespace Hollin.Screens;

/// <summary>
/// Updates a part when it is shown, and at the end of each frame in which something has changed, so that several changes need only one update.
/// </summary>
/// <param name="redraw">Sets everything that can change.</param>
public sealed class RedrawModule(Action redraw) : PartModule, IEachFrameLate
{
    bool isDue;

    /// <summary>Updates the part with each change of the value while it is shown. Call it in the part's OnShowBegin.</summary>
    public void Follow<T>(Observable<T> value) => Part.OwnWhileShown(value.Subscribe(_ => Request()));

    /// <summary>Requests an update at the end of the frame.</summary>
    public void Request() => isDue = true;

    /// <summary>Updates the part immediately.</summary>
    public void RedrawNow()
    {
        isDue = false;
        redraw();
    }

    public void OnLateFrame(float seconds)
    {
        if (isDue)
            RedrawNow();
    }

    // The part already follows its values by now, so the first frame shows them.
    protected override void OnShowBegin() => OnLateFrame(0);
}
