using Hollin;
using Hollin.Screens;
using GameSettings = Orrery.App.Settings;

namespace Orrery.UI;

public sealed class BlockToggleComponent : Toggle, ISettingsBlockElement
{
    public BlockToggleComponent() : base(default, ToggleLook.Switch) { }

    public void SetInfo(TextRef label, object? value, Action<object> onChanged)
    {
        Text = label;
        Set(value is true, silently: true);
        Changed = on => onChanged(on);
    }
}

/// <summary>A value from nothing to all. It acts while the slider moves.</summary>
public sealed class BlockProgressComponent : Part, ISettingsBlockElement
{
    readonly Label name = new("", Theme.Body with { Size = 28 });
    readonly Slider slider = new() { Width = 580 };

    public BlockProgressComponent()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 12);
        Children = [name, slider];
    }

    public void SetInfo(TextRef label, object? value, Action<object> onChanged)
    {
        name.Text = label;
        slider.Set(value is float share ? share : 0f, silently: true);
        slider.Changed = share => onChanged(share);
    }
}

public sealed class BlockLanguageComponent : Part, ISettingsBlockElement
{
    readonly Label name = new("", Theme.Body with { Size = 28 });
    readonly Button choice = new("") { MinWidth = 420 };

    public BlockLanguageComponent()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 12);
        Children = [name, choice];
    }

    public static string CaptionOf(Locale locale) => locale.englishName == locale.nativeName ? locale.nativeName : $"{locale.englishName} ({locale.nativeName})";

    public void SetInfo(TextRef label, object? value, Action<object> onChanged)
    {
        var texts = Engine.current.texts;
        var locale = texts.available.FirstOrDefault(one => one.id == value as string) ?? texts.selected.CurrentValue;
        name.Text = label;
        choice.Text = CaptionOf(locale);
        choice.Pressed = () => ScreenStack.current.Show<SettingsLanguageScreen>(screen => screen.OnParametersPass(locale, chosen => onChanged(chosen.id)));
    }
}

public sealed class BlockResolutionComponent : Part, ISettingsBlockElement
{
    readonly Label name = new("", Theme.Body with { Size = 28 });
    readonly DropDown choice = new() { Width = 420 };

    public BlockResolutionComponent()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 12);
        Children = [name, choice];
    }

    public void SetInfo(TextRef label, object? value, Action<object> onChanged)
    {
        var resolutions = Engine.current.host.resolutions.OrderByDescending(static one => one.width * one.height + one.rate).Select(static one => new GameSettings.Resolution(one)).ToArray();
        name.Text = label;
        choice.Entries = [.. resolutions.Select(static one => (Caption)one.ToString())];
        choice.Select(value is GameSettings.Resolution current ? Array.IndexOf(resolutions, current) : -1, silently: true);
        choice.Changed = index => onChanged(resolutions[index]);
    }
}

/// <summary>The languages of the game, each in its own words.</summary>
public sealed class SettingsLanguageScreen : PopupWindow
{
    readonly Column list = new() { Width = Length.Fill, Gap = 14 };
    Locale? selected;
    Action<Locale>? onSelected;

    public SettingsLanguageScreen() : base(width: 800) => content.Add(new ScrollView(list) { Width = Length.Fill, MaxHeight = 700 });

    public void OnParametersPass(Locale selected, Action<Locale> onSelected) => (this.selected, this.onSelected) = (selected, onSelected);

    protected override void OnShowBegin()
    {
        background.SetTitle(new TextRef("Common.Language"), "Select language");
        list.RemoveAll();
        foreach (var locale in Engine.current.texts.available)
            list.Add(new Toggle(BlockLanguageComponent.CaptionOf(locale), ToggleLook.Tab)
            {
                Width = Length.Fill, IsOn = locale.id == selected?.id, IsInteractable = locale.id != selected?.id, Changed = isOn => Choose(locale, isOn),
            });
    }

    void Choose(Locale locale, bool isOn)
    {
        if (!isOn)
            return;
        onSelected?.Invoke(locale);
        Hide();
    }
}
