using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A card that the player presses or drags.</summary>
public sealed class DeckCardComponent : Button
{
    readonly CardFace face;

    public DeckCardComponent(float width)
    {
        (Style, Padding, IsLayer) = (null, 0, true);
        Add(face = new CardFace(width));
    }

    public DeckCard? card { get; private set; }

    /// <summary>Runs while the card is pulled out of its list, and when it is let go.</summary>
    public Action<DeckCardComponent, Pointer>? Dragged { get; set; }

    public Action<DeckCardComponent, Pointer>? Dropped { get; set; }

    public float CardWidth { set => (face.Width, face.Height) = (value, value * CardFace.Tallness); }

    public void SetData(DeckCard? newCard, Picture? portrait)
    {
        card = newCard;
        face.Condition = newCard == null ? CardCondition.Empty : CardCondition.Normal;
        if (newCard == null)
            return;
        (face.Name, face.Rarity, face.Cost, face.Level) = (newCard.name, newCard.rarity, newCard.cost, newCard.level);
        (face.Copies, face.CanGrow, face.Portrait) = ((newCard.copies, newCard.copies), newCard.canGrow, portrait);
        Opacity = newCard.isPending ? 0.5f : 1;
    }

    public void SetHighlight(bool show)
    {
        face.Condition = show ? CardCondition.Held : card == null ? CardCondition.Empty : CardCondition.Normal;
        if (show)
            Tween.Wiggle(this, "deckSlotWiggleTag");
    }

    public void SetGrayscale(bool gray) => Gray = gray ? 0.9f : 0;

    protected override void OnHover(bool isOver)
    {
        base.OnHover(isOver);
        float from = Scale;
        Animate(new Tween { from = from, to = isOver ? 1.05f : 1, seconds = Theme.HoverTime, ease = Ease.OutCubic, tag = face, update = v => Scale = v });
    }

    protected override bool CanDrag(Pointer pointer, float2 way) => Dragged != null && card != null && MathF.Abs(way.y) > MathF.Abs(way.x);
    protected override void OnDrag(Pointer pointer) => Dragged?.Invoke(this, pointer);
    protected override void OnDragEnd(Pointer pointer)
    {
        OnPointerLost(pointer);
        Dropped?.Invoke(this, pointer);
    }
}
