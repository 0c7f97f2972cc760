namespace Orrery.Gameplay;

/// <summary>Enumerates either a single player, or all players of a list except one.</summary>
public struct ChosenPlayers(List<PlayerExtractedData>? all, Entity one)
{
    int index = -1;

    public readonly ChosenPlayers GetEnumerator() => this;

    public readonly Entity Current => all == null ? one : all[index].playerEntity;

    public bool MoveNext()
    {
        index++;
        if (all == null)
            return index == 0;
        if (index < all.Count && all[index].playerEntity == one)
            index++;
        return index < all.Count;
    }
}
