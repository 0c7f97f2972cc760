using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Reports a label's preferred size when its text is set.</summary>
public sealed class ListenTextSizeChangedModule : PartModule<Label>
{
    Action<string, float2>? onChanged;

    public void SetOnChangeCallback(Action<string, float2> callback) => onChanged = callback;

    public void ResetCallback() => onChanged = null;

    protected override void OnInit() => Part.TextSet += OnTextSet;

    protected override void OnDeInit()
    {
        Part.TextSet -= OnTextSet;
        ResetCallback();
    }

    void OnTextSet(string text) => onChanged?.Invoke(text, Part.PreferredSize(text, float.PositiveInfinity));
}
