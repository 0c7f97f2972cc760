using Hollin;
using Hollin.Screens;
using Orrery.Meta;
using CardKind = Cindermoor.Interop.UnitType;

namespace Orrery.UI;

/// <summary>Three fighters of the deck, who look over the top of the window.</summary>
sealed class OnlookersComponent : Part
{
    const float width = 1300;

    public OnlookersComponent()
    {
        IsFloating = true;
        Anchor = Place.Top;
        Pivot = Place.Bottom;
        Width = width;
        Height = 340;
        ClipsChildren = true;
    }

    public void SetInfo()
    {
        var fighters = (Metagame.inventory.deck.Value?.slots ?? [])
            .Where(static slot => slot.config.SlotType == CardKind.Unit && !slot.IsEmpty())
            .OrderBy(static slot => slot.config.SlotId)
            .Select(static slot => CardPictures.ModelOf(slot.GetUnitId(), slot.GetCard()?.GetSkinId() ?? 0))
            .OfType<string>();
        Children = [new GroupView("look/groups/onlookers", width, Theme.Side[1], [.. fighters.Take(3)]) { Anchor = Place.Bottom, Offset = new float2(0, 308) }];
    }
}
