using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A checkbox that disables some of its modules while it has no focus.</summary>
public sealed class CheckboxComponentExtended(Caption text = default, ToggleLook look = ToggleLook.Check) : Toggle(text, look)
{
    /// <summary>Indices in the list of modules; invalid ones are skipped.</summary>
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
