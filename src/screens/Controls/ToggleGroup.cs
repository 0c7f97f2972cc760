namespace Hollin.Screens;

/// <summary>Toggles of which at most one is on.</summary>
public sealed class ToggleGroup
{
    readonly List<Toggle> toggles = [];

    /// <summary>The player can switch the last one off.</summary>
    public bool AllowsNone { get; init; }

    public Toggle? Selected => toggles.Find(static t => t.IsOn);

    internal void Add(Toggle toggle) => toggles.Add(toggle);

    internal void Remove(Toggle toggle) => toggles.Remove(toggle);

    internal void OnToggleChanged(Toggle toggle)
    {
        if (!toggle.IsOn)
            return;
        foreach (var other in toggles.ToArray())
        {
            if (other == toggle || !other.IsOn)
                continue;
            other.Set(false, silently: true);
            other.Changed?.Invoke(false);
        }
    }
}
