using Backend.Accounts;
using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Rules;

/// <summary>
/// The boards on which a player collects rewards. Each has a state: a score, the tasks that raise it, and the points
/// that were reached. The trophy road has no tasks; its points follow the rating.
/// </summary>
internal static partial class QuestBoards
{
    /// <summary>Authored boards of a new account name no season: they belong to the one that runs now.</summary>
    public static void Begin(PlayerState player, GameConfig config, DateTime now)
    {
        var quests = config.Tables.Quests;
        foreach (var state in player.Quests.Where(state => state.Season == 0))
        {
            (state.Season, state.Tour) = state.Type switch
            {
                QuestType.BattlePass when CurrentTour(quests, now) is { } tour => (tour.Season, tour.Tour),
                QuestType.Marathon when CurrentMarathon(quests, now) is { } season => (season.Season, 0),
                QuestType.BountyBoard when CurrentBountySeason(quests, now) is { } season => (season.Season, 0),
                _ => (0, 0),
            };
        }
    }

    /// <summary>Opens what has begun since the last look, and hands out what was forgotten on boards that nobody can open any more.</summary>
    public static void Refresh(PlayerState player, GameConfig config, DateTime now)
    {
        var quests = config.Tables.Quests;
        RenumberPasses(player, quests);
        DropLostTasks(player, quests);
        RefreshTrophyRoad(player, quests);
        RefreshBattlePass(player, quests, now);
        RefreshMarathon(player, config, now);
        RefreshNovice(player, quests);
        RefreshBountyBoard(player, config, now);
        HandOutPasses(player, config);
        HandOutMarathons(player, config, now);
        DropLostPoints(player, quests);
    }

    /// <summary>The boards that run now, one of each kind, and those of earlier seasons.</summary>
    public static ILookup<bool, QuestState> ByCurrent(PlayerState player, GameConfig config, DateTime now) =>
        player.Quests.ToLookup(state => IsCurrent(state, config.Tables.Quests, now));

    /// <summary>Every named point must be reached and untaken, or nothing is given.</summary>
    public static ClaimQuestRewardResponse Claim(PlayerState player, ClaimQuestRewardRequest request, GameConfig config)
    {
        var state =
            player.Quests.FirstOrDefault(quest =>
                quest.Type == request.Type
                && (request.Type is QuestType.TrophyRoad or QuestType.Novice || (quest.Season == request.Season && quest.Tour == request.Tour))
            ) ?? throw Refusal.NotFound("There is no such board.");
        if (request.PointsToTake.Count == 0 || request.PointsToTake.Distinct().Count() != request.PointsToTake.Count)
            throw Refusal.BadRequest("Each point can be taken once.");

        var answer = new ClaimQuestRewardResponse();
        foreach (int id in request.PointsToTake)
        {
            var point = state.Points.FirstOrDefault(point => point.PointId == id) ?? throw Refusal.NotPossible($"Point {id} isn't reached yet.");
            if (point.Taken)
                throw Refusal.NotPossible($"Point {id} is taken already.");
            point.Taken = true;
            answer.PointsTaken.Add(id);

            // The road and the pass promise what the league of that day brings; elsewhere the league of today counts.
            int league = state.Type is QuestType.TrophyRoad or QuestType.BattlePass ? point.League : player.Profile.League;
            int reward = FindReward(state, id, config.Tables.Quests) ?? throw Refusal.NotPossible($"Point {id} has no reward.");
            answer.Rewards.AddRange(Rewards.Grant(player, reward, league, config));
        }
        return answer;
    }

    /// <summary>Counts a deed for every open task that it fits.</summary>
    public static void Report(PlayerState player, Deed deed, GameConfig config, DateTime now)
    {
        Refresh(player, config, now);
        Count(player, deed, config, now);
    }

    static bool IsCurrent(QuestState state, QuestsConfigProto quests, DateTime now) =>
        state.Type switch
        {
            QuestType.BattlePass => CurrentTour(quests, now) is { } tour && tour.Season == state.Season && tour.Tour == state.Tour,
            QuestType.Marathon => CurrentMarathon(quests, now)?.Season == state.Season,
            QuestType.BountyBoard => CurrentBountySeason(quests, now)?.Season == state.Season,
            _ => true,
        };

    static BattlePassTourConfigProto? CurrentTour(QuestsConfigProto quests, DateTime now) =>
        quests.BattlePassTours.FirstOrDefault(tour => IsWithin(tour.StartDate, tour.EndDate, now));

    static MarathonSeasonConfigProto? CurrentMarathon(QuestsConfigProto quests, DateTime now) =>
        quests.MarathonSeasons.FirstOrDefault(season => IsWithin(season.StartDate, season.EndDate, now));

    static bool IsWithin(Timestamp start, Timestamp end, DateTime now) => start.ToDateTime() <= now && now < end.ToDateTime();

    /// <summary>Passes once were tours of one season. Players who come back from those days keep theirs.</summary>
    static void RenumberPasses(PlayerState player, QuestsConfigProto quests)
    {
        foreach (var state in player.Quests.Where(state => state.Type == QuestType.BattlePass && state.Tour > 1))
            if (!quests.BattlePassTours.Any(tour => tour.Season == state.Season && tour.Tour == state.Tour))
                (state.Season, state.Tour) = (state.Season + state.Tour - 1, 1);
    }

    /// <summary>Nobody could finish a task that the content no longer has, or that asks for something else now. Others take its place.</summary>
    static void DropLostTasks(PlayerState player, QuestsConfigProto quests)
    {
        foreach (var state in player.Quests)
        foreach (var task in state.Tasks.ToList())
        {
            string? key = KeyOf(state.Type, task.ConfigTaskId, quests);
            if (key == task.Key)
                continue;
            if (task.Completed)
            {
                task.Key = key ?? task.Key;
                continue;
            }
            state.Tasks.Remove(task);
            // The day's tasks are drawn anew.
            if (state.Type is QuestType.Marathon or QuestType.BountyBoard)
                state.FinishUntil = null;
        }
    }

    /// <returns>The task's words, or null when there is none.</returns>
    static string? KeyOf(QuestType board, int taskId, QuestsConfigProto quests) =>
        board switch
        {
            QuestType.BattlePass => quests.BattlePassTasks.FirstOrDefault(task => task.Id == taskId)?.Key,
            QuestType.Marathon => quests.MarathonTasks.FirstOrDefault(task => task.Id == taskId)?.Key,
            QuestType.Novice => quests.NoviceTasks.FirstOrDefault(task => task.Id == taskId)?.QuestDescription,
            QuestType.BountyBoard => quests.BountyBoardTasks.FirstOrDefault(task => task.Id == taskId)?.QuestDescription,
            _ => null,
        };

    /// <summary>A reward that the content no longer has, or only for owners of the pass: whoever collects all at once would get nothing.</summary>
    static void DropLostPoints(PlayerState player, QuestsConfigProto quests)
    {
        foreach (var state in player.Quests)
        foreach (var point in state.Points.Where(point => !point.Taken && FindReward(state, point.PointId, quests) is null).ToList())
            state.Points.Remove(point);
    }

    static void RefreshTrophyRoad(PlayerState player, QuestsConfigProto quests)
    {
        var state = Board(player, QuestType.TrophyRoad);
        state.Score = player.Profile.Base.Rating;
        OpenPoints(state, player.Profile.League, quests);
    }

    static void RefreshBattlePass(PlayerState player, QuestsConfigProto quests, DateTime now)
    {
        if (CurrentTour(quests, now) is not { } tour)
            return;

        var state = Board(player, QuestType.BattlePass, tour.Season, tour.Tour);
        int day = (int)(now - tour.StartDate.ToDateTime()).TotalDays + 1;
        var groups = quests
            .BattlePassTourTasks.Where(row => row.Season == tour.Season && row.Tour == tour.Tour && row.Enabled && row.UnlockDay <= day)
            .OrderBy(row => row.OrderId)
            .Select(row => row.GroupId);
        foreach (var task in groups.SelectMany(group => quests.BattlePassTasks.Where(task => task.GroupId == group)))
        {
            if (state.Tasks.Count >= tour.MaxQuests || state.Tasks.Any(given => given.ConfigTaskId == task.Id))
                continue;
            state.Tasks.Add(
                new QuestTask
                {
                    Id = Rewards.NewId(player, "t"),
                    ConfigTaskId = task.Id,
                    QuantityMax = task.Quantity,
                    Key = task.Key,
                    QuestPoints = task.Points,
                }
            );
        }
        OpenPoints(state, player.Profile.League, quests);
    }

    /// <summary>Each day of the season brings the tasks of the player's next day, whether the last one was finished or not.</summary>
    static void RefreshMarathon(PlayerState player, GameConfig config, DateTime now)
    {
        var quests = config.Tables.Quests;
        if (CurrentMarathon(quests, now) is not { } season)
            return;

        var state = Board(player, QuestType.Marathon, season.Season);
        if (state.FinishUntil is { } end && now < end.ToDateTime())
            return;

        state.Tasks.Clear();
        var start = season.StartDate.ToDateTime();
        state.FinishUntil = Timestamp.FromDateTime(start.AddDays(Math.Floor((now - start).TotalDays) + 1));
        var day = quests.MarathonPoints.FirstOrDefault(row => row.Season == season.Season && row.Day == state.Score + 1);
        if (day is null)
            return;
        foreach (var task in quests.MarathonTasks.Where(task => task.GroupId == day.GroupId && task.Enabled).Take(day.TasksAmount))
        {
            state.Tasks.Add(
                new QuestTask
                {
                    Id = Rewards.NewId(player, "t"),
                    ConfigTaskId = task.Id,
                    QuantityMax = task.Quantity,
                    Key = task.Key,
                }
            );
        }
        Count(player, Deed.LoggedIn, config, now);
    }

    static void RefreshNovice(PlayerState player, QuestsConfigProto quests)
    {
        if (quests.NoviceTasks.Count == 0)
            return;

        var state = Board(player, QuestType.Novice);
        foreach (var task in quests.NoviceTasks.Where(task => state.Tasks.All(given => given.ConfigTaskId != task.Id)).ToList())
        {
            state.Tasks.Add(
                new QuestTask
                {
                    Id = Rewards.NewId(player, "t"),
                    ConfigTaskId = task.Id,
                    QuantityMax = Math.Max(1, task.Quantity),
                    Key = task.QuestDescription,
                    QuestPoints = task.Score,
                }
            );
        }
        OpenPoints(state, player.Profile.League, quests);
    }

    /// <summary>Whoever has forgotten his rewards gets them when the season leaves the calendar.</summary>
    static void HandOutPasses(PlayerState player, GameConfig config)
    {
        var quests = config.Tables.Quests;
        var over = player.Quests.Where(state =>
            state.Type == QuestType.BattlePass && !quests.BattlePassTours.Any(tour => tour.Season == state.Season && tour.Tour == state.Tour)
        );
        // Later seasons bring the same.
        var rewards = CloseBoards(
            player,
            over,
            point => quests.BattlePassPoints.FirstOrDefault(row => row.PointId == point.PointId)?.RewardId,
            point => point.League,
            config
        );
        if (rewards.Count > 0)
            News.Tell(player, "News.PassOverHeader", "News.PassOverText", rewards);
    }

    /// <summary>And when the marathon ends.</summary>
    static void HandOutMarathons(PlayerState player, GameConfig config, DateTime now)
    {
        var quests = config.Tables.Quests;
        // The calendar has forgotten a marathon that is long over; its repetitions bring the same.
        var rewards = CloseBoards(
            player,
            player.Quests.Where(state => state.Type == QuestType.Marathon && !IsCurrent(state, quests, now)),
            point => quests.MarathonPoints.FirstOrDefault(row => row.PointId == point.PointId)?.RewardId,
            _ => player.Profile.League,
            config
        );
        if (rewards.Count > 0)
            News.Tell(player, "News.MarathonOverHeader", "News.MarathonOverText", rewards);
    }

    /// <returns>What had been reached there and not been taken. The player has it now.</returns>
    static List<RewardProto> CloseBoards(
        PlayerState player,
        IEnumerable<QuestState> boards,
        Func<QuestPoint, int?> rewardOf,
        Func<QuestPoint, int> leagueOf,
        GameConfig config
    )
    {
        var rewards = new List<RewardProto>();
        foreach (var over in boards.ToList())
        {
            player.Quests.Remove(over);
            foreach (var point in over.Points.Where(point => !point.Taken))
                if (rewardOf(point) is { } reward)
                    rewards.AddRange(Rewards.Grant(player, reward, leagueOf(point), config));
        }
        return rewards;
    }

    static QuestState Board(PlayerState player, QuestType type, int season = 0, int tour = 0)
    {
        var state = player.Quests.FirstOrDefault(quest => quest.Type == type && quest.Season == season && quest.Tour == tour);
        if (state is null)
            player.Quests.Insert(
                0,
                state = new QuestState
                {
                    Type = type,
                    Season = season,
                    Tour = tour,
                }
            );
        return state;
    }

    /// <summary>A season that is over keeps its rewards, but its tasks are closed.</summary>
    static void Count(PlayerState player, Deed deed, GameConfig config, DateTime now)
    {
        var quests = config.Tables.Quests;
        int passPoints = 0;
        foreach (var state in player.Quests.Where(state => IsCurrent(state, quests, now)))
        {
            if (state.Type == QuestType.BountyBoard && !MayTakePart(player, quests, now))
                continue;
            bool hasFinished = false;
            foreach (var task in state.Tasks.Where(task => !task.Completed && Fits(state.Type, task.ConfigTaskId, deed, quests)))
            {
                task.Quantity = Math.Min(task.Quantity + deed.Amount, MostFor(state.Type, task, deed, quests));
                task.Completed = task.Quantity >= task.QuantityMax;
                if (!task.Completed)
                    continue;
                hasFinished = true;
                state.Score = Wallet.Sum(state.Score, task.QuestPoints);
                passPoints += state.Type == QuestType.BattlePass ? task.QuestPoints : 0;
            }

            // The marathon's score is its number of finished days.
            if (hasFinished && state.Type == QuestType.Marathon && state.Tasks.All(task => task.Completed))
                state.Score++;
            OpenPoints(state, player.Profile.League, quests);
        }
        if (passPoints > 0)
            Count(player, Deed.EarnedPassPoints with { Amount = passPoints }, config, now);
    }

    static int MostFor(QuestType board, QuestTask task, Deed deed, QuestsConfigProto quests)
    {
        if (
            board != QuestType.BattlePass
            || deed.BoardsBefore is not { } boards
            || quests.BattlePassTasks.First(row => row.Id == task.ConfigTaskId).QuantityPerMatch is not (> 0 and var perMatch)
        )
            return task.QuantityMax;
        int before = boards.SelectMany(old => old.Tasks).FirstOrDefault(old => old.Id == task.Id)?.Quantity ?? 0;
        return Math.Min(task.QuantityMax, before + perMatch);
    }

    static void OpenPoints(QuestState state, int league, QuestsConfigProto quests)
    {
        var reached = state.Type switch
        {
            QuestType.TrophyRoad => quests.TrophyRoad.Where(row => row.Rating <= state.Score).Select(row => row.PointId),
            QuestType.BattlePass => quests
                .BattlePassPoints.Where(row =>
                    row.Season == state.Season && row.Tour == state.Tour && row.Score <= state.Score && (state.Premium || !row.IsPremium)
                )
                .Select(row => row.PointId),
            QuestType.Marathon => quests
                .MarathonPoints.Where(row => row.Season == state.Season && row.Day <= state.Score && row.RewardId != 0)
                .Select(row => row.PointId),
            QuestType.Novice => quests.NovicePoints.Where(row => row.Score <= state.Score).Select(row => row.Id),
            _ => [],
        };
        foreach (int id in reached.Where(id => state.Points.All(point => point.PointId != id)).ToList())
            state.Points.Add(new QuestPoint { PointId = id, League = league });
    }

    /// <returns>Null when there is none for this player.</returns>
    public static int? FindReward(QuestState state, int pointId, QuestsConfigProto quests) =>
        state.Type switch
        {
            QuestType.TrophyRoad => quests.TrophyRoad.FirstOrDefault(row => row.PointId == pointId)?.RewardId,
            QuestType.Marathon => quests.MarathonPoints.FirstOrDefault(row => row.Season == state.Season && row.PointId == pointId)?.RewardId,
            QuestType.Novice => quests.NovicePoints.FirstOrDefault(row => row.Id == pointId)?.RewardId,
            QuestType.BattlePass => quests
                .BattlePassPoints.FirstOrDefault(row =>
                    row.Season == state.Season && row.Tour == state.Tour && row.PointId == pointId && (state.Premium || !row.IsPremium)
                )
                ?.RewardId,
            _ => null,
        };

    static bool Fits(QuestType board, int taskId, Deed deed, QuestsConfigProto quests) =>
        board switch
        {
            QuestType.BattlePass => deed.BattlePass is { } type
                && quests.BattlePassTasks.Any(task =>
                    task.Id == taskId
                    && task.Type == type
                    && (task.Condition.Length == 0 || task.Condition == deed.Condition)
                    && (task.ConditionTake.Length == 0 || task.ConditionTake == deed.Target)
                ),
            QuestType.Marathon => deed.Marathon is { } type && quests.MarathonTasks.Any(task => task.Id == taskId && task.Condition == type),
            QuestType.Novice => deed.Novice is { } type
                && quests.NoviceTasks.Any(task =>
                    task.Id == taskId && task.TaskType == type && (task.TaskType != NoviceTaskType.GoToScreen || task.Condition == deed.Condition)
                ),
            QuestType.BountyBoard => deed.Bounty is { } type
                && quests.BountyBoardTasks.Any(task =>
                    task.Id == taskId && task.TaskType == type && (task.Condition.Length == 0 || task.Condition == deed.Condition)
                ),
            _ => false,
        };
}
