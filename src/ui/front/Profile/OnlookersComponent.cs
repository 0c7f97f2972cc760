using Hollin;
using Hollin.Look;
using Hollin.Screens;
using Orrery.Meta;
using CardKind = Cindermoor.Interop.UnitType;

namespace Orrery.UI;

/// <summary>The first of the player's people look over the upper edge of the window that holds this.</summary>
sealed class OnlookersComponent : Part
{
    // The one in the middle stands closest.
    static readonly (float x, float width, float sunk)[] places = [(-400, 320, 0.24f), (10, 370, 0.16f), (400, 310, 0.28f)];

    readonly Image[] people = [.. places.Select(static place => new Image
    {
        Anchor = Place.Bottom, Width = place.width, Height = place.width * Portraits.tallness, Offset = new float2(place.x, place.width * Portraits.tallness * place.sunk),
    })];

    public OnlookersComponent()
    {
        (IsFloating, Anchor, Pivot, Width, Height, ClipsChildren) = (true, Place.Top, Place.Bottom, 1300, 340, true);
        Children = people;
    }

    public void SetInfo()
    {
        var fighters = (Metagame.inventory.deck.Value?.slots ?? []).Where(static slot => slot.config.SlotType == CardKind.Unit && !slot.IsEmpty()).OrderBy(static slot => slot.config.SlotId);
        foreach (var (image, slot) in people.Zip(fighters))
            image.Load(CardPictures.Load(slot.GetUnitId(), slot.GetCard()?.GetSkinId() ?? 0, side: 1));
    }
}
