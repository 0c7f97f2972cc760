namespace Orrery.Meta;

public sealed partial class Inventory
{
    public int GetLordsCount(Rarity rarity, bool stacked) => lords.Value?.Count(lord => lord.Rarity == rarity && lord.Stacked == stacked) ?? 0;

    /// <summary>For how many days in a row the lord has served; 0 for a lord that isn't the player's.</summary>
    public int GetLordStreak(ulong id) => lords.Value?.Find(lord => lord.Id == id)?.Streak ?? 0;

    /// <summary>Days until the castle's next grade, -1 at the last one.</summary>
    public int GetLordNextStreakDelta(ulong id)
    {
        int streak = GetLordStreak(id);
        var next = ServerConfigs.castles?.CastleGrades.FirstOrDefault(grade => grade.Streak > streak);
        return next is null ? -1 : next.Streak - streak;
    }
}
