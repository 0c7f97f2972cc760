using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>The elixirs that go into battle, and all others on their shelf.</summary>
public sealed partial class ElixirsDeckScreen : Screen
{
    protected override void OnInit()
    {
        unitsButton.Pressed = () =>
        {
            Hide();
            ScreenStack.current.Show<DeckScreen>();
        };
        ScreenHeader.SetInfoButtonCallback(this, static () => ScreenStack.current.Show<ElixirsDeckInfoScreen>());
    }

    protected override void OnShowBegin()
    {
        OwnWhileShown(Metagame.inventory.elixirDecks.Subscribe(_ => Redraw()));
        OwnWhileShown(Metagame.inventory.elixirs.Subscribe(_ => Redraw()));
        Metagame.inventory.elixirsNotStored += TellOfTrouble;
        elixirList.ScrollToBeginning();
    }

    protected override void OnHideBegin() => Metagame.inventory.elixirsNotStored -= TellOfTrouble;

    static void TellOfTrouble(Exception cause) => PopupHintScreen.ShowTrouble(cause, Inventory.elixirsStay, Texts.ElixirsNotStored);

    void Redraw()
    {
        UpdateElixirList();
        UpdateDeck();
    }

    void UpdateElixirList()
    {
        var owned = Metagame.inventory.elixirs.Value?.FindAll(static elixir => elixir.Amount >= 1 && ElixirsConfig.instance.HasElixirConfig(elixir.Id)) ?? [];
        elixirList.SetInfo(owned, OnElixirClick);
        emptyText.IsShown = owned.Count == 0;
    }

    void UpdateDeck()
    {
        var slots = Metagame.inventory.CurrentElixirDeck?.Slots.OrderBy(static slot => slot.SlotId).ToArray() ?? [];
        deck.SetItems(slots, static (item, slot) => item.SetInfo(slot, OnElixirClick));
    }

    static void OnElixirClick(int elixirId) => ScreenStack.current.Show<ElixirInfoScreen>(screen => screen.elixirId = elixirId);
}
