namespace Hollin.Screens;

/// <summary>A strip of options, of which one is selected.</summary>
public sealed class Tabs : Part
{
    readonly ToggleGroup group = new();

    public Tabs(params Caption[] names)
    {
        Arrangement = Arrangement.Row;
        Background = Theme.Glass(Theme.ButtonRadius, 0.85f, hasShadow: false);
        Padding = 5;
        Gap = 4;
        for (int i = 0; i < names.Length; i++)
        {
            int index = i;
            Add(
                new Toggle(names[i], ToggleLook.Tab)
                {
                    Group = group,
                    Width = Length.Fill,
                    Changed = on => OnTabChanged(index, on),
                }
            );
        }
        if (names.Length > 0)
            this[0].Set(true, silently: true);
    }

    public Toggle this[int index] => (Toggle)Children[index];

    public int Selected
    {
        get => group.Selected == null ? -1 : ChildList.IndexOf(group.Selected);
        set => this[value].IsOn = true;
    }

    public Action<int>? Changed { get; set; }

    protected override float2 MeasureContent(float2 room)
    {
        // All have the same width, so that the strip doesn't jump.
        float widest = 0,
            height = 0;
        foreach (var tab in ChildList)
        {
            var size = tab.Measure(new float2(float.PositiveInfinity, room.y));
            (widest, height) = (math.max(widest, size.x), math.max(height, size.y));
        }
        return new float2(widest * ChildList.Count + Gap * math.max(0, ChildList.Count - 1), height);
    }

    void OnTabChanged(int index, bool on)
    {
        if (on)
            Changed?.Invoke(index);
    }
}
