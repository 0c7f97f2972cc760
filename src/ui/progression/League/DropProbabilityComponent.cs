using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Configs;

namespace Orrery.UI;

/// <summary>How likely a drawn card is common, uncommon or rare in a league.</summary>
public sealed class DropProbabilityComponent : Part
{
    readonly Label commonCardDropChance = MakeChance(), uncommonCardDropChance = MakeChance(), rareCardDropChance = MakeChance();

    public DropProbabilityComponent()
    {
        (Arrangement, Gap) = (Arrangement.Row, 16);
        Children = [Tile(Rarity.Common, commonCardDropChance), Tile(Rarity.Uncommon, uncommonCardDropChance), Tile(Rarity.Rare, rareCardDropChance)];
    }

    public void SetInfo(int league)
    {
        commonCardDropChance.Text = ChanceOf(Rarity.Common, league);
        uncommonCardDropChance.Text = ChanceOf(Rarity.Uncommon, league);
        rareCardDropChance.Text = ChanceOf(Rarity.Rare, league);
    }

    static string ChanceOf(Rarity rarity, int league)
    {
        var row = ServerConfigs.rewards?.ContentCardDropRarities.FirstOrDefault(row => row.League == league && row.Rarity == rarity);
        return FormattableString.Invariant($"{row?.Chance ?? 0}%");
    }

    static Label MakeChance() => new(style: Theme.Value with { Size = 38 });

    static Column Tile(Rarity rarity, Label chance)
    {
        var color = Theme.Rarity[(int)rarity];
        return new Column
        {
            Width = Length.Fill, Align = Place.Top, Padding = new Edges(10, 18), Gap = 6, Background = Theme.Well.With(Theme.Glow(color, new float2(125, 50), 120, Theme.ButtonRadius)),
            Children = [chance, new Label(rarity.ToString(), Theme.Heading with { Size = 26, Color = color })],
        };
    }
}
