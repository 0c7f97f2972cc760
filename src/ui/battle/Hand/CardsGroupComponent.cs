using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The cards of one tier, behind its numeral.</summary>
sealed class CardsGroupComponent : Part
{
    static readonly string[] numerals = ["", "I", "II", "III", "IV", "V"];
    static readonly TextStyle numeral = Theme.Heading with { Size = 26, Color = Theme.Dim.WithAlpha(0.75f) };

    readonly Label tier;

    public CardsGroupComponent(Func<BattleCardComponent> create)
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 11f, Place.Left);
        Children =
        [
            tier = new Label("", numeral) { Width = 36, Align = Place.Center },
            cards = new ListPart<BattleCardComponent>(create) { Arrangement = Arrangement.Row, Gap = 13 },
        ];
    }

    public ListPart<BattleCardComponent> cards { get; }

    public int Tier
    {
        set => tier.Text = numerals[math.clamp(value, 0, numerals.Length - 1)];
    }

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        var line = Theme.Light.WithAlpha(0.22f);
        painter.Fill(new Rect(17, Size.y * 0.1f, 2, Size.y * 0.28f), line);
        painter.Fill(new Rect(17, Size.y * 0.62f, 2, Size.y * 0.28f), line);
    }
}
