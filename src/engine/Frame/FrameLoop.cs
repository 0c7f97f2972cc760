using System.Diagnostics;

namespace Hollin;

/// <summary>
/// Schedules work on the main thread. Code that awaits something there continues in the update phase, in the order in which it became ready, or between
/// two frames, see <see cref="WaitForNextFrame"/>.
/// </summary>
public sealed partial class FrameLoop : IDisposable
{
    readonly GameTime time;
    readonly MainThreadContext context = new();
    readonly SynchronizationContext? previousContext;
    readonly List<Hook>[] hooks =
    [
        [],
        [],
        [],
        [],
        [],
    ];
    readonly List<Waiting> waiting = [],
        incoming = [];
    bool isDisposed;

    public int mainThreadId { get; } = Environment.CurrentManagedThreadId;
    public bool isMainThread => Environment.CurrentManagedThreadId == mainThreadId;

    /// <summary>Runs tasks on the main thread.</summary>
    internal TaskScheduler scheduler { get; }

    internal FrameLoop(GameTime time)
    {
        this.time = time;
        previousContext = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(context);
        scheduler = TaskScheduler.FromCurrentSynchronizationContext();
    }

    /// <summary>Runs the action on the main thread in the next update phase, in the order of the calls. Any thread.</summary>
    public void Post(Action action) => context.Post(static a => ((Action)a!)(), action);

    /// <summary>Runs the action in this phase of every frame until the result is disposed. Exceptions are logged, and the frame continues.</summary>
    public IDisposable On(FramePhase phase, Action action)
    {
        var hook = new Hook(action);
        hooks[(int)phase].Add(hook);
        return hook;
    }

    /// <summary>Completes in the update phase of the next frame.</summary>
    public Task NextFrame(CancellationToken cancel = default)
    {
        int frame = time.frameCount;
        return WaitUntil(() => time.frameCount > frame, cancel);
    }

    /// <summary>Completes when this much game time has passed, or real time if <paramref name="unscaled"/> is true.</summary>
    public Task Delay(float seconds, bool unscaled = false, CancellationToken cancel = default)
    {
        double end = (unscaled ? time.unscaledNow : time.now) + seconds;
        return WaitUntil(() => (unscaled ? time.unscaledNow : time.now) >= end, cancel);
    }

    /// <summary>
    /// Completes when the condition is true. It is tested once per frame on the main thread. An exception in it ends the task. The token and the end of
    /// the engine cancel it.
    /// </summary>
    public Task WaitUntil(Func<bool> condition, CancellationToken cancel = default)
    {
        if (cancel.IsCancellationRequested)
            return Task.FromCanceled(cancel);
        var item = new Waiting(condition, cancel);
        lock (incoming)
        {
            if (isDisposed)
                return Task.FromCanceled(new CancellationToken(canceled: true));
            incoming.Add(item);
        }
        return item.task;
    }

    /// <summary>
    /// Waits until the next frame is due. Tasks that become ready continue immediately, so that a chain of short calls to a server doesn't need a frame
    /// for each.
    /// </summary>
    public void WaitForNextFrame(TimeSpan time)
    {
        long start = Stopwatch.GetTimestamp();
        // PERF: the system only waits for whole milliseconds. Busy waiting for the rest took 1 % of a core in every window.
        while ((int)Math.Round((time - Stopwatch.GetElapsedTime(start)).TotalMilliseconds) is > 0 and var left)
            if (context.WaitForWork(left))
                context.Run();
    }

    /// <inheritdoc cref="MainThreadContext.WaitForWork"/>
    internal bool WaitForWork(int milliseconds) => context.WaitForWork(milliseconds);

    internal void Run(FramePhase phase)
    {
        var list = hooks[(int)phase];
        int left = 0;
        // Callbacks can add and dispose others while they run.
        for (int i = 0; i < list.Count; i++)
        {
            var hook = list[i];
            hook.Run();
            if (!hook.isDisposed)
                list[left++] = hook;
        }
        list.RemoveRange(left, list.Count - left);
    }

    internal void RunPosted()
    {
        lock (incoming)
        {
            waiting.AddRange(incoming);
            incoming.Clear();
        }
        int left = 0;
        for (int i = 0; i < waiting.Count; i++)
            if (waiting[i] is var item && !item.IsOver())
                waiting[left++] = item;
        waiting.RemoveRange(left, waiting.Count - left);
        context.Run();
    }

    /// <summary>Cancels all waiting tasks and lets their code clean up. Results that arrive later are ignored.</summary>
    public void Dispose()
    {
        lock (incoming)
        {
            if (isDisposed)
                return;
            isDisposed = true;
            waiting.AddRange(incoming);
            incoming.Clear();
        }
        foreach (var item in waiting)
            item.Cancel();
        waiting.Clear();
        endOfFrame?.SetCanceled();
        context.Run();
        SynchronizationContext.SetSynchronizationContext(previousContext);
    }

    sealed class Hook(Action action) : IDisposable
    {
        public bool isDisposed { get; private set; }

        public void Run()
        {
            if (isDisposed)
                return;
            try
            {
                action();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }

        public void Dispose() => isDisposed = true;
    }

    sealed class Waiting(Func<bool> condition, CancellationToken cancel)
    {
        readonly TaskCompletionSource done = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public Task task => done.Task;

        public void Cancel() => done.TrySetCanceled();

        public bool IsOver()
        {
            if (cancel.IsCancellationRequested)
                return done.TrySetCanceled(cancel);
            try
            {
                return condition() && done.TrySetResult();
            }
            catch (Exception e)
            {
                return done.TrySetException(e);
            }
        }
    }
}
