using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Two tabs side by side. One can be hidden.</summary>
public sealed class TabsComponent : Part
{
    public enum Tab
    {
        None = -1,
        Left,
        Right,
    }

    /// <param name="name">The default is the tab's side.</param>
    /// <param name="hide">Leaves the tab out.</param>
    public readonly record struct TabConfig(Tab tab, TextRef? name = null, bool hide = false);

    readonly ListPart<Toggle> list = new(static () => new Toggle(look: ToggleLook.Tab)) { Arrangement = Arrangement.Row, Gap = 5 };
    readonly ToggleGroup group = new();
    Action<Tab>? onSelect;

    public TabsComponent()
    {
        (Background, Padding) = (Theme.Glass(Theme.ButtonRadius, 0.85f, hasShadow: false), 5);
        Add(list);
    }

    public TabConfig[] tabConfigs { get; init; } = [new(Tab.Left), new(Tab.Right)];
    public Color activeTabColor { get; init; } = Color.white;
    public Color backgroundTabColor { get; init; } = Color.white;
    public Tab selectedTab { get; private set; } = Tab.None;

    /// <param name="hideTab">False leaves only the left tab.</param>
    public void SetInfo(Tab selected, Action<Tab>? newOnSelect, bool hideTab)
    {
        (selectedTab, onSelect) = (selected, newOnSelect);
        var configs = tabConfigs.Where(c => !c.hide && (hideTab || c.tab == Tab.Left)).ToArray();
        list.SetItems(
            configs.Length,
            (item, i) =>
            {
                (item.Text, item.Group) = (configs[i].name is { isEmpty: false } name ? name : configs[i].tab.ToString(), group);
                item.Changed = on => OnSelect(item, i, on);
                item.Set(false, silently: true);
                item.TextColor = backgroundTabColor;
            }
        );
        if ((int)selected >= 0 && (int)selected < list.Count)
            list[(int)selected].IsOn = true;
    }

    public void Select(Tab tab)
    {
        selectedTab = tab;
        onSelect?.Invoke(tab);
    }

    public void SetCallback(Action<Tab>? callback) => onSelect = callback;

    void OnSelect(Toggle item, int index, bool on)
    {
        item.TextColor = on ? activeTabColor : backgroundTabColor;
        if (on)
            Select((Tab)index);
    }
}
