using Backend.Accounts;
using Google.Protobuf.WellKnownTypes;
using Status = Cindermoor.Interop.Expedition.Types.ExpeditionStatus;

namespace Backend.Rules;

/// <summary>
/// The machine's clock was ahead, by a year perhaps, and has been set. What began meanwhile would last until that day comes again:
/// cards would be away, and free gifts taken.
/// </summary>
internal static class WrongClock
{
    /// <summary>Nobody has played before. Clocks that have lost their time go back much further.</summary>
    static readonly DateTime firstDay = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    static readonly TimeSpan day = TimeSpan.FromDays(1);

    public static void Mend(PlayerState player, DateTime now)
    {
        // Now it is behind, and will be set again. The day of the first start says nothing: the clock may have been ahead then.
        if (now < firstDay)
            return;
        var present = Timestamp.FromDateTime(now);
        foreach (var board in player.Quests.Where(board => board.FinishUntil?.ToDateTime() > now + day))
            board.FinishUntil = null;
        foreach (var journey in player.Expeditions)
        {
            var latest = now + (journey.Status == Status.InProgress ? journey.Duration.ToTimeSpan() : day);
            if (journey.ResetTime.ToDateTime() > latest)
                journey.ResetTime = Timestamp.FromDateTime(latest);
        }
        foreach (var course in (player.Castles?.TrainingCamps ?? []).Select(camp => camp.Course).Where(course => IsAhead(course?.StartTime)))
            (course.StartTime, course.FinishTime) = (present, present + (course.FinishTime - course.StartTime));
        foreach (var purchases in player.Purchases.Values.Where(purchases => IsAhead(purchases.PeriodStart)))
            purchases.PeriodStart = present;
        foreach (var lord in player.Lords.Where(lord => IsAhead(lord.StakedFrom)))
            lord.StakedFrom = present;
        foreach (var victory in player.Victories.Where(victory => IsAhead(victory.Time)).ToList())
            player.Victories.Remove(victory);
        if (IsAhead(player.FiresClaimed))
            player.FiresClaimed = present;

        bool IsAhead(Timestamp? time) => time?.ToDateTime() > now;
    }
}
