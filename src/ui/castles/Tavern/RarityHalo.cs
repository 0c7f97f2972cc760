using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A soft light in a rarity's colour, larger than the card that stands in it.</summary>
static class RarityHalo
{
    const float reach = 90;

    static readonly Look?[] looks = new Look?[Theme.Rarity.Length];

    public static Look Of(Rarity rarity)
    {
        var color = Theme.Rarity[(int)rarity];
        return looks[(int)rarity] ??= new Look((painter, area) => painter.Fill(area.Inflate(reach), Brush.Radial(area.center, area.height / 2 + reach, color.WithAlpha(0.85f), color.WithAlpha(0))), reach);
    }
}
