using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <param name="icon">Name of a vector icon.</param>
public readonly record struct TabItem(TextRef caption, string icon);

/// <summary>The tabs of the settings, one below another.</summary>
public sealed class SettingsTabsComponent : Part
{
    readonly ListPart<SettingsTabButton> list = new(static () => new SettingsTabButton())
    {
        Arrangement = Arrangement.Column,
        Gap = 14,
        Width = Length.Fill,
    };
    Action<int>? onSelect;

    public SettingsTabsComponent() => Children = [list];

    public int selectedIndex { get; private set; } = -1;

    public void SetInfo(TabItem[] items, int selectedIndex, Action<int>? onSelect)
    {
        this.onSelect = null;
        list.SetItems(
            items.Length,
            (tab, i) =>
            {
                tab.SetInfo(items[i]);
                tab.Pressed = () => Select(i);
            }
        );
        Select(selectedIndex);
        this.onSelect = onSelect;
    }

    public void Select(int index)
    {
        selectedIndex = index;
        for (int i = 0; i < list.Count; i++)
            list[i].SetSelected(i == index);
        onSelect?.Invoke(index);
    }
}

public sealed class SettingsTabButton : Button
{
    static readonly Look selectedLook = new(
        static (painter, area) =>
        {
            painter.Fill(area, Brush.Down(area, Color.Hex("2F6C78"), Color.Hex("1F4F5C")), 20);
            painter.Fill(new Rect(0, 22, 7, area.height - 44), Theme.Amber, 3);
        }
    );

    readonly Icon sign = new("Cog", 46);
    readonly Label name = new("", Theme.Heading);

    public SettingsTabButton()
    {
        Style = null;
        Width = Length.Fill;
        Height = 104;
        Padding = new Edges(28, 0);
        Align = Place.Left;
        Radius = Theme.TileRadius;
        Children = [new Row { Gap = 22, Children = [sign, name] }];
    }

    public void SetInfo(TabItem item) => (name.Text, sign.Name) = (item.caption, item.icon);

    public void SetSelected(bool isSelected)
    {
        Background = isSelected ? selectedLook : null;
        sign.Color = isSelected ? Theme.Amber : Theme.Dim;
        name.Color = isSelected ? Theme.Bone : Theme.Dim;
    }
}
