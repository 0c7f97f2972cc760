using Grpc.Core;

namespace Orrery.Meta.Tests;

/// <summary>Edits made before the server has answered earlier ones.</summary>
public sealed class EditTests
{
    [Fact]
    public void DeckEditsDuringAStoreAreSentToo()
    {
        using var game = new TestGame();
        var deck = Metagame.inventory.deck.Value!;
        var (first, second) = (PutSpareCard(deck, tier: 1), PutSpareCard(deck, tier: 3));
        second.undo();
        Metagame.inventory.StoreDecksToServer();
        second.redo();
        Assert.True(deck.HasChanges());
        game.WaitUntil(() => !first.slot.IsChanged());
        Assert.True(second.slot.IsChanged());

        Metagame.inventory.StoreDecksToServer();
        Assert.True(game.WaitUntil(() => !deck.HasChanges()));
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void ARefusedDeckIsReplacedByTheServers()
    {
        using var game = new TestGame();
        PutSpareCard(Metagame.inventory.deck.Value!, tier: 1);
        game.faults.Fail("SetDecks", StatusCode.FailedPrecondition, times: 1);
        int failures = 0;
        Metagame.inventory.StoreDecksToServer(() => failures++);
        // This edit isn't refused.
        var (slot, _, _) = PutSpareCard(Metagame.inventory.deck.Value!, tier: 3);
        Assert.True(game.WaitUntil(() => failures == 1 && App.CallsThrottle.UntilAnswered().IsCompleted));
        Assert.Equal([slot.data], Metagame.inventory.deck.Value!.CreateDataDiff().Slots);
        game.Run(Metagame.inventory.StoreEdits());
        Assert.False(Metagame.inventory.deck.Value!.HasChanges());
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void ARefusedElixirKeepsLaterEdits()
    {
        using var game = new TestGame();
        var inventory = Metagame.inventory;
        Assert.True(inventory.HasElixirInDeck(1) && inventory.HasElixirInDeck(2) && inventory.HasFreeElixirSlot());
        game.faults.Fail("SetElixirDecks", StatusCode.Unavailable, times: 1);
        var refused = inventory.AddElixirToDeck(3);
        var accepted = inventory.RemoveElixirFromDeck(1);
        game.Run(Task.WhenAll(refused, accepted));

        Assert.False(inventory.HasElixirInDeck(3));
        Assert.False(inventory.HasElixirInDeck(1));
        game.Run(inventory.UpdateElixirDecksFromServerAsync());
        Assert.Equal([2], inventory.CurrentElixirDeck!.Slots.Where(slot => slot.HasElixir).Select(slot => slot.ElixirId));
    }

    [Fact]
    public void ANewElixirReplacesAUsedUpOne()
    {
        using var game = new TestGame();
        var inventory = Metagame.inventory;
        game.Run(inventory.AddElixirToDeck(3));
        Assert.False(inventory.HasFreeElixirSlot());
        inventory.elixirs.Value!.Find(static elixir => elixir.Id == 2)!.Amount = 0;
        Assert.True(inventory.HasFreeElixirSlot());
        var answer = new TaskCompletionSource();
        game.faults.Hold("SetElixirDecks", answer.Task);
        // The server refuses it, since the player has none.
        var refused = inventory.AddElixirToDeck(4);
        Assert.Equal([1, 4, 3], inventory.CurrentElixirDeck!.Slots.Select(slot => slot.ElixirId));
        answer.SetResult();
        game.Run(refused);
        Assert.Equal([1, 2, 3], inventory.CurrentElixirDeck!.Slots.Select(slot => slot.ElixirId));
    }

    [Fact]
    public void ElixirsOnTheirWayToTheServerDoNotChange()
    {
        using var game = new TestGame();
        var inventory = Metagame.inventory;
        TaskCompletionSource line = new(),
            answer = new();
        game.faults.Hold("GetElixirs", line.Task);
        game.faults.Hold("SetElixirDecks", answer.Task);
        var earlier = inventory.UpdateElixirsFromServerAsync();
        var edits = Task.WhenAll(inventory.AddElixirToDeck(3), inventory.RemoveElixirFromDeck(1));
        line.SetResult();
        Assert.True(game.WaitUntil(() => game.faults.CountOf("SetElixirDecks") == 1));
        game.faults.Fail("SetElixirDecks", StatusCode.Unavailable);
        answer.SetResult();
        game.Run(Task.WhenAll(earlier, edits));

        int[] shown = [.. inventory.CurrentElixirDeck!.Slots.Select(slot => slot.ElixirId)];
        Assert.Equal([1, 2, 3], shown);
        game.Run(inventory.UpdateElixirDecksFromServerAsync());
        Assert.Equal(shown, inventory.CurrentElixirDeck!.Slots.Where(slot => slot.HasElixir).Select(slot => slot.ElixirId));
    }

    [Fact]
    public void ARefreshKeepsDeckEdits()
    {
        using var game = new TestGame();
        PutSpareCard(Metagame.inventory.deck.Value!, tier: 1);
        game.Run(Metagame.inventory.UpdateFromServerAsync());
        // An expedition returns without one of its cards.
        var lost = new UnitInExpedition { UnitId = "bulwark-common", Status = UnitInExpedition.Types.UnitInExpeditionStatus.Dead };
        Metagame.expeditions.UpdateExpeditionContent(new Expedition { Status = Expedition.Types.ExpeditionStatus.Success, Units = { lost } });
        game.Run(App.CallsThrottle.UntilAnswered());
        Assert.True(Metagame.inventory.deck.Value!.HasChanges());
        game.Run(Task.WhenAll(Metagame.inventory.UpdateFromServerAsync(), Metagame.inventory.StoreEdits()));
        Assert.False(Metagame.inventory.deck.Value!.HasChanges());
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void LessonsFinishedInARowAreAllKept()
    {
        using var game = new TestGame();
        var profile = Metagame.profile;
        profile.SetTutorialMapCurrentNum(3);
        profile.SetTutorialFlag(Profile.TutorialFlag.DeckCompleted | Profile.TutorialFlag.BattlePassCompleted, true);
        profile.SetTutorialFlag(Profile.TutorialFlag.BattlePassCompleted, false);
        profile.SetTutorialMapsCompleted(true);
        game.WaitUntil(profile.IsTutorialMapsCompleted);
        game.Run(profile.UpdateProfileFromServerAsync());

        Assert.True(profile.IsTutorialMapsCompleted());
        Assert.True(profile.GetTutorialFlagsState(Profile.TutorialFlag.DeckCompleted));
        Assert.False(profile.GetTutorialFlagsState(Profile.TutorialFlag.BattlePassCompleted));
    }

    /// <summary>Puts a card that isn't in the deck into a slot.</summary>
    static (Meta.Deck.Slot slot, Action undo, Action redo) PutSpareCard(Meta.Deck deck, int tier)
    {
        var slot = deck.slots.First(slot => slot.config.SlotType == UnitType.Unit && slot.config.Tier == tier);
        var before = slot.GetCard()!;
        var spare = Metagame.inventory.cards.Value!.First(card => slot.CanSetCard(card) && !deck.HasCardId(card.data.Id));
        Assert.True(slot.SetCard(spare));
        return (slot, () => slot.SetCard(before), () => slot.SetCard(spare));
    }
}
