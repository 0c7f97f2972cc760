namespace Orrery.Meta.Tests;

public sealed class DivisionTests
{
    [Fact]
    public void OneWeakCardDoesNotChangeTheBestDivision()
    {
        using var game = new TestGame("sample-player");
        var fighters = Metagame
            .inventory.deck.Value!.slots.Where(static slot => slot.config.SlotType == UnitType.Unit)
            .Select(static slot => slot.GetCard()!.data)
            .ToList();
        Assert.Equal(10, fighters.Count);
        Assert.Equal([3, 3, 3, 2, 2, 1, 1], [Find(10, 0), Find(9, 1), Find(9, 0), Find(6, 3), Find(0, 9), Find(5, 0), Find(0, 0)]);

        // The others are level 1.
        int? Find(int forThird, int forSecond)
        {
            for (int i = 0; i < fighters.Count; i++)
                (fighters[i].Rarity, fighters[i].Level) =
                    i < forThird ? (Rarity.Rare, 8)
                    : i < forThird + forSecond ? (Rarity.Common, 7)
                    : (Rarity.Basic, 1);
            return Metagame.leaderboards.FindBestDivision()?.Division;
        }
    }
}
