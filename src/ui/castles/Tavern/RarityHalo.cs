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
        return looks[(int)rarity] ??= new Look(
            (painter, area) =>
            {
                // A circle, pressed into the shape of the card.
                float radius = area.height / 2 + reach;
                painter.Save();
                painter.Transform(new float2((area.width / 2 + reach) / radius, 1), 0, area.center);
                painter.Fill(
                    new Rect(area.center.x - radius, area.center.y - radius, 2 * radius, 2 * radius),
                    Brush.Radial(area.center, radius, color.WithAlpha(0.85f), color.WithAlpha(0))
                );
                painter.Restore();
            },
            reach
        );
    }
}
