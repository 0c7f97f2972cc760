using System.Text.RegularExpressions;
using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>All perks that a unit may get, and in which rarities.</summary>
public sealed class PerkRerollVariantsComponent : Part
{
    readonly ListPart<PossiblePerkItemComponent> list;
    readonly Label title;

    public PerkRerollVariantsComponent()
    {
        Arrangement = Arrangement.Column;
        Width = 640;
        Height = Length.Fill;
        Background = Theme.Panel;
        Padding = new Edges(26, 24, 26, 20);
        Gap = 16;
        Children =
        [
            title = new Label(Texts.RerollPossible, Theme.Heading),
            new ScrollView(
                list = new ListPart<PossiblePerkItemComponent>(static () => new PossiblePerkItemComponent())
                {
                    Arrangement = Arrangement.Column,
                    Width = Length.Fill,
                    Gap = 12,
                }
            ),
        ];
    }

    public void SetData(Card card)
    {
        var units = ServerConfigs.units!;
        UnitPerkConfigProto[][] kinds =
        [
            .. units
                .UnitPerksUnits.Where(row => row.UnitTypeId % 1000 == card.data.UnitId % 1000)
                .Select(row => units.UnitPerks.Where(perk => perk.PerkTypeId == row.PerkTypeId).ToArray())
                .Where(static perks => perks.Length > 0 && PerkLook.Find(perks[0].PerkId) != null),
        ];
        list.SetItems(kinds, static (item, perks) => item.SetData(perks));
    }
}

/// <summary>A perk. A press explains it.</summary>
public sealed partial class PossiblePerkItemComponent : Button
{
    static readonly Rarity[] rarities = [Rarity.Common, Rarity.Uncommon, Rarity.Rare];

    readonly Label textPerkName;
    readonly Icon iconPerk;
    readonly Part listRarityVariants;
    IReadOnlyList<UnitPerkConfigProto> variants = [];

    public PossiblePerkItemComponent()
    {
        Style = null;
        Background = Theme.Well;
        Padding = new Edges(20, 0);
        MinHeight = 0;
        Width = Length.Fill;
        Height = 82;
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Gap = 18,
                Children =
                [
                    iconPerk = new Icon("", 44, Theme.Light),
                    textPerkName = new Label(style: Theme.Heading with { Size = 27 })
                    {
                        Width = Length.Fill,
                        MaxLines = 1,
                        SmallestScale = 0.7f,
                    },
                    listRarityVariants = new Part
                    {
                        Width = 128,
                        Height = 40,
                        Background = new Look(PaintPearls),
                    },
                ],
            },
        ];
    }

    /// <param name="perks">The same perk in its rarities.</param>
    public void SetData(IReadOnlyList<UnitPerkConfigProto> perks)
    {
        variants = perks;
        var look = PerkLook.Find(perks[0].PerkId)!;
        // Text in brackets only applies to one rarity.
        (iconPerk.Name, textPerkName.Text) = (look.icon, Bracketed().Replace(look.name?.ToString() ?? "", "").Trim());
        Pressed = () => ScreenStack.current.Show<PerkInfoScreen>(screen => screen.OnParametersPass(perks[0].PerkId));
        listRarityVariants.Repaint();
    }

    void PaintPearls(IPainter p, Rect area)
    {
        for (int i = 0; i < rarities.Length; i++)
        {
            var pearl = new Rect(i * 44, 2, 36, 36);
            var color = Theme.Rarity[(int)rarities[i]];
            bool isThere = variants.Any(perk => perk.Rarity == rarities[i]);
            p.Fill(pearl, Theme.Ink, 18);
            p.Fill(pearl.Inflate(isThere ? -4 : -12), isThere ? Brush.Down(pearl, Theme.Lighter(color, 0.45f), color) : Theme.Dim.WithAlpha(0.3f), 14);
        }
    }

    [GeneratedRegex(@"\s*\[.*?\]\s*")]
    private static partial Regex Bracketed();
}
