using Grpc.Core;
using Hollin.Screens;

namespace Orrery.Meta;

/// <summary>First steps: tasks that show a new player around. The server counts them all but one kind, opened screens.</summary>
public sealed class NewbiesBoard : Quest
{
    bool initialized;
    ScreenStack? watched;

    public enum LoadingType
    {
        None,
        FullFetch,
    }

    public IReadOnlyList<QuestPointReward> rewards { get; private set; } = [];

    /// <summary>How many open tasks are shown at once.</summary>
    public int maxActiveNoviceTasks { get; private set; }

    /// <summary>What the screen waits for.</summary>
    public ObservableValue<LoadingType> isFetchingNewbiesBoard { get; } = new();

    /// <summary>Once after each load.</summary>
    public void Initialize()
    {
        if (initialized)
            return;
        initialized = true;
        rewards = [.. (ServerConfigs.quests?.NovicePoints ?? []).Select(row => new QuestPointReward(row.Id, row.Score, row.RewardId))];
        maxActiveNoviceTasks = ServerConfigs.GetMaxActiveNoviceTasks();
        if (!ScreenStack.isRunning)
            return;
        watched = ScreenStack.current;
        watched.Happened += OnWindowEvent;
    }

    public override void ResetState()
    {
        base.ResetState();
        initialized = false;
        isFetchingNewbiesBoard.Value = LoadingType.None;
        rewards = [];
        if (watched is not null)
            watched.Happened -= OnWindowEvent;
        watched = null;
    }

    /// <summary>Reports the first open task that wants this screen.</summary>
    public void OnWindowShowBegin(Part? window)
    {
        if (window is not Screen screen)
            return;
        foreach (var task in tasks)
        {
            if (task.Completed || !GetNewbiesBoardTaskConfig(task.ConfigTaskId, out var config) || !WantsScreen(config!, screen.Name))
                continue;
            UpdateNewbiesBoardQuest(config!, LoadingType.None).ForgetCall();
            return;
        }
    }

    public bool GetNewbiesBoardTaskConfig(int taskId, out NoviceTaskConfigProto? config)
    {
        config = ServerConfigs.quests?.NoviceTasks.FirstOrDefault(row => row.Id == taskId);
        return config is not null;
    }

    /// <summary>Tells the server that a task is done, and fetches what that has changed.</summary>
    /// <param name="loadingType">Published while it lasts, unless it is None; the same below.</param>
    public Task UpdateNewbiesBoardQuest(NoviceTaskConfigProto config, LoadingType loadingType) =>
        isFetchingNewbiesBoard.During(
            loadingType,
            async () =>
            {
                await Server.calls.quests.UpdateNoviceQuestAsync(
                    new NoviceTaskCompletionRequest
                    {
                        TaskType = config.TaskType,
                        Condition = config.Condition,
                        Amount = config.Score,
                    }
                );
                await UpdateNewbiesBoard(LoadingType.None);
            }
        );

    public Task UpdateNewbiesBoard(LoadingType loadingType) =>
        isFetchingNewbiesBoard.During(
            loadingType,
            async () =>
            {
                try
                {
                    await Metagame.quests.UpdateFromServerAsync(seasonChanged: false);
                    await Metagame.inventory.UpdateFromServerAsync();
                    await Metagame.profile.UpdateProfileFromServerAsync();
                }
                catch (RpcException e) when (e.StatusCode == StatusCode.Cancelled)
                {
                    // Whoever has cancelled it knows.
                }
            }
        );

    /// <summary>Leaves the loading type as it is; the caller publishes None when he has shown the rewards.</summary>
    public Task<IReadOnlyList<RewardProto>> ClaimReward(int questPointId, LoadingType loadingType)
    {
        if (loadingType != LoadingType.None)
            SetFetching(loadingType);
        return ClaimRewardInternal(questPointId, QuestType.Novice);
    }

    public void SetFetching(LoadingType loadingType) => isFetchingNewbiesBoard.Value = loadingType;

    void OnWindowEvent(Part part, WindowEvent what)
    {
        if (what == WindowEvent.OnShowBegin)
            OnWindowShowBegin(part);
    }

    static bool WantsScreen(NoviceTaskConfigProto config, string name) =>
        config.TaskType == NoviceTaskType.GoToScreen && config.Condition.Length > 0 && name.Contains(config.Condition, StringComparison.Ordinal);
}
