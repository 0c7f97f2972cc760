namespace Orrery.Meta;

/// <summary>Named flags for the lessons about the screens. Reset at each load.</summary>
public sealed class TutorialState : IMetagameService
{
    readonly HashSet<string> currentStates = [];

    /// <summary>Published after each change, always as true.</summary>
    public ObservableValue<bool> notify { get; } = new();

    public Task OnGameLoad()
    {
        currentStates.Clear();
        return Task.CompletedTask;
    }

    public Task OnGameUnload() => Task.CompletedTask;

    public void Tick(long tick) { }

    public void AddState(string key)
    {
        currentStates.Add(key);
        notify.Value = true;
    }

    public void RemoveState(string key)
    {
        currentStates.Remove(key);
        notify.Value = true;
    }

    public bool HasState(string key) => currentStates.Contains(key);
}
