namespace Orrery.Meta;

/// <summary>Stores the position of each task on this device, so that the board looks the same after each fetch.</summary>
public sealed class BountyBoardTasksLocalData
{
    public Dictionary<string, int> taskPositions { get; set; } = [];

    /// <summary>-1 for a task that wasn't shown yet.</summary>
    public static int GetTaskPosition(string taskId) => Load().taskPositions.GetValueOrDefault(taskId, -1);

    /// <summary>Tasks that weren't shown yet.</summary>
    public static int CountNew(IEnumerable<QuestTask> tasks)
    {
        var known = Load().taskPositions;
        return tasks.Count(task => !known.ContainsKey(task.Id));
    }

    public static void SetTaskPosition(string taskId, int position)
    {
        var data = Load();
        data.taskPositions[taskId] = position;
        data.Save();
    }

    public static void Clear() => new BountyBoardTasksLocalData().Save();

    static BountyBoardTasksLocalData Load() => StoredJson.Read<BountyBoardTasksLocalData>(Constants.PREF_BOUNTY_BOARD_TASKS_POSITIONS) ?? new();

    void Save() => StoredJson.Write(Constants.PREF_BOUNTY_BOARD_TASKS_POSITIONS, this);
}
