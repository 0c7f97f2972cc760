using System.Globalization;
using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery.App;
using Orrery.Gameplay;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A unit's description, and its card's costs in battle, perks included.</summary>
public sealed class DescriptionComponent : Part
{
    readonly Label description,
        tier,
        cooldown,
        manaCost,
        unitLimit;

    public DescriptionComponent()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 16);
        Children =
        [
            description = new Label { Width = Length.Fill, IsBalanced = true },
            new Row
            {
                Gap = 42,
                Children =
                [
                    Fact("Water", Theme.Tide, Texts.UnitMana, Texts.UnitManaText, out manaCost),
                    Fact("TimerSand", Theme.Amber, Texts.UnitCooldown, Texts.UnitCooldownText, out cooldown),
                    Fact("AccountMultiple", Theme.Dim, Texts.UnitLimit, Texts.UnitLimitText, out unitLimit),
                    Fact("Layers", Theme.Dim, Texts.UnitTier, Texts.UnitTierText, out tier),
                ],
            },
        ];
    }

    public void SetInfo(Card card, DataConfig configHeader)
    {
        var perks = card.GetPerksGameplay();
        var values = FeaturesLocator.Get<UnitPerksFeature>();
        int tierNumber = card.unitConfig?.Tier ?? card.data.Tier;
        description.Text = configHeader.Read<UnitDescription>().text;
        tier.Text = StringFormatUtils.TierToString(tierNumber);
        cooldown.Text = Texts.StatSeconds.With(values.GetCooldown(configHeader, perks, tierNumber).ToString(CultureInfo.InvariantCulture));
        manaCost.Text = $"{values.GetManaCost(configHeader, perks)}";
        unitLimit.Text = $"{values.GetCardCount(configHeader, perks)}";
    }

    static Row Fact(string icon, Color color, TextRef name, TextRef explanation, out Label value) =>
        new()
        {
            Gap = 12,
            Tip = explanation,
            Children = [new Icon(icon, 38, color), new Column { Children = [value = new Label(style: Theme.Value), new Label(name, Theme.Note)] }],
        };
}
