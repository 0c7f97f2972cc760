using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>What one ability does.</summary>
public sealed class AbilityInfoScreen : PopupWindow
{
    readonly Icon abilityVisual;
    readonly Label description;

    public AbilityInfoScreen()
        : base(860) =>
        content.Children = [
            abilityVisual = new Icon("", 130, Theme.Mint),
            description = new Label
            {
                Width = Length.Fill,
                Align = Place.Top,
                IsBalanced = true,
            },
        ];

    public void OnParametersPass(string iconSprite, TextRef? locText)
    {
        background.SetTitle(Texts.UnitAbility, "");
        (abilityVisual.Name, description.Text) = (iconSprite, locText);
    }
}

/// <summary>What one perk does.</summary>
public sealed class PerkInfoScreen : PopupWindow
{
    readonly PerkFlagComponent perkFlagComponent;
    readonly Label textDescription;

    public PerkInfoScreen()
        : base(860) =>
        content.Children = [
            perkFlagComponent = new PerkFlagComponent(130),
            textDescription = new Label
            {
                Width = Length.Fill,
                Align = Place.Top,
                IsBalanced = true,
            },
        ];

    /// <summary>Unknown perks get a general title.</summary>
    public void OnParametersPass(int perkId)
    {
        var perk = PerkLook.Find(perkId);
        background.SetTitle(perk?.name ?? Texts.UnitPerkUnknown, "");
        textDescription.Text = perk?.description;
        perkFlagComponent.SetInfo(perkId);
    }
}

/// <summary>Asks whether vesk shards, which fit every fighter, may replace missing shards.</summary>
public sealed class VeskShardsUseConfirmationScreen : PopupWindow
{
    readonly Label confirmationText;
    readonly Button confirmButton;

    public VeskShardsUseConfirmationScreen()
        : base(900) =>
        content.Children = [
            new Icon("DiamondOutline", 130, Theme.Rarity[4]),
            confirmationText = new Label
            {
                Width = Length.Fill,
                Align = Place.Top,
                IsBalanced = true,
            },
            confirmButton = new Button(Texts.UnitVeskShardsUse) { Style = ButtonStyle.Main, MinWidth = 340 },
        ];

    /// <param name="shards">How many are spent.</param>
    public void OnParametersPass(int shards, Action callback)
    {
        background.SetTitle(Texts.UnitVeskShardsTitle, "");
        confirmationText.Text = Texts.UnitVeskShards.With(shards);
        confirmButton.Pressed = () =>
        {
            Hide();
            callback();
        };
    }
}
