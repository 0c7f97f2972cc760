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

    /// <summary>Deletes all other positions.</summary>
    public static void SetTaskPositions(IEnumerable<string> taskIds)
    {
        var data = new BountyBoardTasksLocalData();
        foreach (string id in taskIds)
            data.taskPositions.TryAdd(id, data.taskPositions.Count);
        StoredJson.Write(Constants.PREF_BOUNTY_BOARD_TASKS_POSITIONS, data);
    }

    static BountyBoardTasksLocalData Load() => StoredJson.Read<BountyBoardTasksLocalData>(Constants.PREF_BOUNTY_BOARD_TASKS_POSITIONS) ?? new();
}
