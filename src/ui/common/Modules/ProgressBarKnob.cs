using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A mark at the end of a progress bar. Can hide when empty or full.</summary>
public sealed class ProgressBarKnob(Part knob, ProgressBar? progress = null) : PartModule
{
    ProgressBar? progress = progress;

    /// <summary>Hidden up to this value.</summary>
    public float knobHideThreshold { get; init; }

    public bool knobHideOnFull { get; init; }

    protected override void OnShowBegin()
    {
        progress ??= Part as ProgressBar;
        if (progress == null)
            return;
        progress.Changed += Evaluate;
        Evaluate(progress.Value);
    }

    protected override void OnHideBegin()
    {
        if (progress != null)
            progress.Changed -= Evaluate;
    }

    void Evaluate(float value) => knob.IsShown = !(value >= 1 && knobHideOnFull) && value > knobHideThreshold;
}
