using System.Diagnostics;
using Hollin;

namespace Loam.ECS;

/// <summary>Starts loadable systems in order. A system that loads alone waits for the previous ones, and the next ones wait for it.</summary>
sealed class SystemLoader(List<ILoadableSystem> systems)
{
    static readonly TimeSpan delayBeforeWarning = TimeSpan.FromSeconds(20);

    readonly List<ILoadableSystem> running = [];
    readonly Stopwatch sinceProgress = new();
    Action? onComplete;
    int started;
    bool isStarting;

    public bool isRunning { get; private set; }
    public bool isFinished { get; private set; }
    public Exception? error { get; private set; }
    public float progress { get; private set; }

    public void Start(Action? onComplete)
    {
        this.onComplete = onComplete;
        isRunning = true;
        Continue();
    }

    public void Cancel() => isRunning = false;

    public void Fail(Exception cause)
    {
        if (!isRunning)
            return;
        Log.Exception(cause);
        error = cause;
        isRunning = false;
    }

    /// <summary>Logs the systems that delay the start of the battle, once. Call it in each frame.</summary>
    public void ReportDelay()
    {
        if (!isRunning || sinceProgress.Elapsed < delayBeforeWarning)
            return;
        Log.Warning($"The battle waits for {string.Join(", ", running.Select(static system => system.GetType().Name))} to load.");
        sinceProgress.Reset();
    }

    void Continue()
    {
        // A system that finishes immediately calls back while the loop is still running.
        if (isStarting || !isRunning)
            return;
        isStarting = true;
        while (isRunning && started < systems.Count && MayStart(systems[started]))
            Begin(systems[started++]);
        isStarting = false;
        sinceProgress.Restart();
        if (!isRunning || running.Count > 0)
            return;
        isRunning = false;
        isFinished = true;
        progress = 1f;
        onComplete?.Invoke();
    }

    bool MayStart(ILoadableSystem system) => running.Count == 0 || system is not ILoadableSync && !running.Exists(static other => other is ILoadableSync);

    void Begin(ILoadableSystem system)
    {
        running.Add(system);
        try
        {
            system.Load(() =>
            {
                if (!running.Remove(system))
                    return;
                progress = (float)(started - running.Count) / systems.Count;
                Continue();
            });
        }
        catch (Exception e)
        {
            Log.Error($"{system.GetType().Name} could not load. The battle cannot begin.");
            Fail(e);
        }
    }
}
