using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

/// <summary>The chances for common, uncommon and rare cards in a league.</summary>
public sealed class DropProbabilityComponent : Part
{
    readonly Label commonCardDropChance = MakeChance(),
        uncommonCardDropChance = MakeChance(),
        rareCardDropChance = MakeChance();

    public DropProbabilityComponent()
    {
        (Arrangement, Gap) = (Arrangement.Row, 16);
        Children = [Tile(Rarity.Common, commonCardDropChance), Tile(Rarity.Uncommon, uncommonCardDropChance), Tile(Rarity.Rare, rareCardDropChance)];
    }

    /// <summary>Uses the league's first chest.</summary>
    public void SetInfo(int league) => SetInfo(ServerConfigs.rewards?.ContentCardDropRarities.Where(row => row.League == league || row.League == 0) ?? []);

    /// <summary>Uses the first row of each rarity; without one the chance is 0.</summary>
    public void SetInfo(IEnumerable<RewardCardDropRarityConfigProto> chances)
    {
        var rows = chances.ToArray();
        commonCardDropChance.Text = ChanceOf(Rarity.Common, rows);
        uncommonCardDropChance.Text = ChanceOf(Rarity.Uncommon, rows);
        rareCardDropChance.Text = ChanceOf(Rarity.Rare, rows);
    }

    static string ChanceOf(Rarity rarity, RewardCardDropRarityConfigProto[] rows) =>
        FormattableString.Invariant($"{Array.Find(rows, row => row.Rarity == rarity)?.Chance ?? 0}%");

    static Label MakeChance() => new(style: Theme.Value with { Size = 38 });

    static Column Tile(Rarity rarity, Label chance)
    {
        var color = Theme.Rarity[(int)rarity];
        return new Column
        {
            Width = Length.Fill,
            Align = Place.Top,
            Padding = new Edges(10, 18),
            Gap = 6,
            Background = Theme.Well.With(Theme.Glow(color, 50, 120, Theme.ButtonRadius)),
            Children = [chance, new Label(rarity.ToString(), Theme.Heading with { Size = 26, Color = color })],
        };
    }
}
