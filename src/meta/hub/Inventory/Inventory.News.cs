namespace Orrery.Meta;

// Changes pushed by the server, and rewards.
public sealed partial class Inventory
{
    public void OnCardAdded(CardAdded message) => AddOrReplace(cards, new Card(message.Card));

    public void OnCardRemoved(CardRemoved message) => RemoveCard(message.Id, triggerUpdate: true);

    public void OnCardSkinAdded(CardSkinAdded message) => AddOrReplace(skins, new CardSkin(message.CardSkin));

    public void OnCardSkinRemoved(CardSkinRemoved message)
    {
        skins.Value?.RemoveAll(skin => skin.data.Id == message.Id);
        skins.Republish();
    }

    public void OnLordAdded(Lord lord)
    {
        // A push may come twice.
        if (!ReplaceLord(lord))
            Append(lords, lord);
    }

    public void OnLordRemoved(ulong lordId)
    {
        if (lords.Value is not { } list || list.FindIndex(lord => lord.Id == lordId) is var index && index < 0)
            return;
        list.RemoveAt(index);
        lords.Republish();
    }

    public void OnLordUpdate(Lord lord)
    {
        if (!ReplaceLord(lord) || lord.Stacked)
            return;
        // The cards that came with the lord's stake are gone.
        UpdateCardsFromServer();
        UpdateDecksFromServer();
    }

    public void OnRewardsReceived(IReadOnlyList<RewardProto> rewards)
    {
        foreach (var reward in rewards)
        {
            switch (reward.RewardTypeCase)
            {
                case RewardProto.RewardTypeOneofCase.CurrencyReward:
                    wallet.ApplyCurrencyReward(reward.CurrencyReward);
                    break;
                case RewardProto.RewardTypeOneofCase.CardFragmentReward:
                    var fragments = reward.CardFragmentReward;
                    ApplyShardsChange(new Shard { TypeId = fragments.TypeId, Amount = fragments.FragmentCount });
                    break;
                case RewardProto.RewardTypeOneofCase.CardReward:
                    AddOrReplace(cards, new Card(reward.CardReward.Card));
                    break;
                case RewardProto.RewardTypeOneofCase.SkinReward:
                    AddOrReplace(skins, new CardSkin(reward.SkinReward.Skin));
                    break;
                case RewardProto.RewardTypeOneofCase.ElixirReward:
                    AddElixir(reward.ElixirReward.ElixirId, reward.ElixirReward.Amount);
                    break;
                case RewardProto.RewardTypeOneofCase.IngredientReward:
                    AddIngredients(reward.IngredientReward.IngredientId, reward.IngredientReward.Amount);
                    break;
            }
        }
    }

    bool ReplaceLord(Lord lord)
    {
        if (lords.Value is not { } list || list.FindIndex(held => held.Id == lord.Id) is var index && index < 0)
            return false;
        list[index] = lord;
        lords.Republish();
        return true;
    }

    /// <summary>Replaces an item with the same id.</summary>
    static void AddOrReplace<T>(ObservableValue<List<T>?> value, T item)
        where T : IEquatable<T>
    {
        value.Value?.RemoveAll(item.Equals);
        Append(value, item);
    }

    static void Append<T>(ObservableValue<List<T>?> value, T item)
    {
        var list = value.Value ?? [];
        list.Add(item);
        value.Value = list;
    }
}
