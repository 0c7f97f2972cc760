using Hollin;

namespace Loam.ECS;

/// <summary>Starts loadable systems in order. One that loads alone waits for those before it and holds up those behind it.</summary>
sealed class SystemLoader(List<ILoadableSystem> systems)
{
    Action? onComplete;
    int started;
    int running;
    bool isHeldUp;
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

    void Continue()
    {
        // A system that is done at once calls back while the loop is still running.
        if (isStarting || !isRunning)
            return;
        isStarting = true;
        while (isRunning && started < systems.Count && !isHeldUp && (running == 0 || systems[started] is not ILoadableSync))
            Begin(systems[started++]);
        isStarting = false;
        if (!isRunning || running > 0)
            return;
        isRunning = false;
        isFinished = true;
        progress = 1f;
        onComplete?.Invoke();
    }

    void Begin(ILoadableSystem system)
    {
        running++;
        isHeldUp = system is ILoadableSync;
        bool isDone = false;
        try
        {
            system.Load(() =>
            {
                if (isDone)
                    return;
                isDone = true;
                isHeldUp = false;
                running--;
                progress = (float)(started - running) / systems.Count;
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
