using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.UI;

// What map triggers show, hide, lock and point at.
partial class HUDScreen
{
    void OnUIStateChanged(in Entity entity)
    {
        if (finishMatchScreenShown || !BattleView.IsValidAction(in entity))
            return;
        var player = BattleView.ActivePlayer;
        Highlight(this, player.Has<UIHighlightData>() ? player.Read<UIHighlightData>() : null);
        var reacting =
            player.Has<UIStateInteractableData>() && player.Read<UIStateInteractableData>() is { isCreated: true } locked ? locked.value : UIState.All;
        cardsComponent.SetInteractable(reacting.HasFlag(UIState.Buildings));
        // A map may have dealt other cards.
        cardsComponent.SetInfo(in player);
        if (!player.Has<UIStateData>())
        {
            cardsComponent.Show();
            playerManaComponent.Show();
            return;
        }
        var state = player.Read<UIStateData>();
        var shown = state.isCreated ? state.value : UIState.All;
        cardsComponent.IsShown = shown.HasFlag(UIState.Buildings);
        playerManaComponent.IsShown = playerManaComponent.Tube.IsShown = shown.HasFlag(UIState.Resources);
        hand.IsShown = (shown & (UIState.Buildings | UIState.Resources)) != 0;
        Lock(state.lockTag, state.lockTagUnitType);
    }

    /// <summary>Points at the part with this tag, and at no other.</summary>
    internal static void Highlight(Screen screen, UIHighlightData? wanted)
    {
        foreach (var part in screen.Walk())
        {
            if (part.Module<TutorialPartComponentModule>() is { } single)
            {
                if (wanted?.value == single.uiTag)
                    single.Activate();
                else
                    single.Deactivate();
            }
            if (part.Module<TutorialListHighlightComponentModule>() is not { } list)
                continue;
            if (wanted?.value == list.uiTag && FindItem(part, wanted.Value.unitType) is { } item)
            {
                list.Activate(item);
                return;
            }
            list.Deactivate();
        }
    }

    void Lock(UITag tag, int unitType)
    {
        if (tag == UITag.None)
            return;
        foreach (var part in Walk())
        {
            if (!part.IsOnScreen)
                continue;
            if (part.Module<TutorialButtonComponentModule>() is { } button && button.uiTag == tag)
            {
                button.Activate();
                return;
            }
            if (part.Module<TutorialListComponentModule>() is { } list && list.uiTag == tag && FindItem(part, unitType) is { } item)
            {
                list.Activate(item);
                return;
            }
        }
    }

    static Part? FindItem(Part list, int unitType) =>
        list.Walk().FirstOrDefault(part => part is ITutorialUnitTypeItem item && item.GetUnitType().id == unitType);
}
