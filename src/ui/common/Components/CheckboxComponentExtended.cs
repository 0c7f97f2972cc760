using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A checkbox some of whose modules rest while another screen has the focus.</summary>
public sealed class CheckboxComponentExtended(Caption text = default, ToggleLook look = ToggleLook.Check) : Toggle(text, look)
{
    /// <summary>Places in the list of modules; those without one are skipped.</summary>
    public int[] moduleIndicesToDisableOnUnfocus { get; init; } = [];

    protected override void OnFocusTook() => Enable(true);

    protected override void OnFocusLost() => Enable(false);

    void Enable(bool isEnabled)
    {
        foreach (int index in moduleIndicesToDisableOnUnfocus)
            if ((uint)index < (uint)Modules.Count)
                Modules[index].IsEnabled = isEnabled;
    }
}
