using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>
/// Lays the dark sweep of the buildings' rest over the cards, with its seconds. By itself, since ten cards that are painted
/// anew in each frame would cost half of it.
/// </summary>
sealed class CardRests : NumbersPart
{
    const int steps = 60;

    static readonly float2 cardSize = new(140, 140 * CardFace.Tallness);
    static readonly Stamp[] sweeps = [.. Enumerable.Range(1, steps).Select(static step => new Stamp(cardSize, p => Paint(p, step / (float)steps)))];
    static readonly DigitStamps digits = new(42);

    readonly CardsComponent hand;

    public CardRests(CardsComponent hand)
    {
        this.hand = hand;
        (Width, Height) = (Length.Fill, Length.Fill);
    }

    protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        for (int i = 0; i < hand.Groups.Count; i++)
        {
            var cards = hand.Groups[i].cards;
            for (int k = 0; k < cards.Count; k++)
                if (cards[k] is { Rest: > 0f, IsHeld: false } card)
                    Draw(card, quads, pixelsPerUnit, opacity, clip);
        }
    }

    void Draw(BattleCardComponent card, QuadBatch quads, float pixelsPerUnit, float opacity, Rect clip)
    {
        var corner = card.ToScreen(float2.zero) * ScreenStack.current.PixelsPerUnit;
        var place = new Rect(corner.x, corner.y, cardSize.x * pixelsPerUnit, cardSize.y * pixelsPerUnit);
        AddStamp(quads, sweeps[math.clamp((int)MathF.Ceiling(card.Rest * steps) - 1, 0, steps - 1)], place, Color.white.WithAlpha(opacity), clip);
        AddNumber(quads, digits, card.RestSeconds, place.center, 1f, Color.white.WithAlpha(opacity), pixelsPerUnit, clip);
    }

    // Over the portrait alone: price, level and name are still read.
    static void Paint(IPainter painter, float left)
    {
        float width = cardSize.x, corner = width * 0.25f, foot = cardSize.y * 0.76f, edge = width * 0.04f;
        painter.Clip(new VectorPath().MoveTo(corner, edge).LineTo(width - corner, edge).LineTo(width - corner, corner).LineTo(width - edge, corner)
            .LineTo(width - edge, foot).LineTo(edge, foot).LineTo(edge, corner).LineTo(corner, corner).Close());
        var center = new float2(width / 2, cardSize.y * 0.42f);
        var around = new Rect(center.x - width * 2, center.y - width * 2, width * 4, width * 4);
        painter.Fill(new VectorPath().MoveTo(center.x, center.y).ArcTo(around, -90, -359.9f * left).Close(), Color.Hex("06121A").WithAlpha(0.66f));
    }
}
