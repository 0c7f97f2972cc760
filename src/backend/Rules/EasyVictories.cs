using Backend.Accounts;
using Google.Protobuf.WellKnownTypes;
using UnpaidReason = Cindermoor.Interop.BattleFinishMatchResponse.Types.UnpaidReason;

namespace Backend.Rules;

/// <summary>A second account that gives up at once would make trophies without end.</summary>
internal static class EasyVictories
{
    public static readonly TimeSpan ShortestFight = TimeSpan.FromSeconds(30);

    static readonly TimeSpan Memory = TimeSpan.FromDays(1);

    const int MostOverOne = 3;

    /// <summary>Remembers a victory, unless it brings nothing.</summary>
    /// <param name="fought">How long the loser has stood against him.</param>
    public static UnpaidReason Judge(PlayerState winner, long loser, TimeSpan fought, DateTime now)
    {
        if (fought < ShortestFight)
            return UnpaidReason.OpponentLeftAtOnce;
        foreach (var old in winner.Victories.Where(victory => victory.Time.ToDateTime() <= now - Memory).ToList())
            winner.Victories.Remove(old);
        if (winner.Victories.Count(victory => victory.Loser == loser) >= MostOverOne)
            return UnpaidReason.SameOpponent;
        winner.Victories.Add(new Victory { Loser = loser, Time = Timestamp.FromDateTime(now) });
        return UnpaidReason.None;
    }
}
