namespace Hollin;

/// <summary>
/// The main thread's order of work. Code that awaits anything on the main thread goes on here, in the update phase,
/// in the order in which it became ready.
/// </summary>
public sealed class FrameLoop : IDisposable
{
    readonly GameTime time;
    readonly MainThreadContext context = new();
    readonly SynchronizationContext? before;
    readonly List<Action>[] hooks = [[], [], [], [], []];
    readonly List<Waiting> waiting = [];

    public int mainThreadId { get; } = Environment.CurrentManagedThreadId;
    public bool isMainThread => Environment.CurrentManagedThreadId == mainThreadId;

    internal FrameLoop(GameTime time)
    {
        this.time = time;
        before = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(context);
    }

    /// <summary>Runs the action on the main thread in the next update phase; first in, first out. Any thread.</summary>
    public void Post(Action action) => context.Post(static a => ((Action)a!)(), action);

    /// <summary>Calls the action in this phase of every frame until the result is disposed. A failure is logged and the frame goes on.</summary>
    public IDisposable On(FramePhase phase, Action action)
    {
        hooks[(int)phase].Add(action);
        return new Hook(hooks[(int)phase], action);
    }

    /// <summary>Ends in the next frame's update phase.</summary>
    public Task NextFrame(CancellationToken cancel = default)
    {
        int frame = time.frameCount;
        return WaitUntil(() => time.frameCount > frame, cancel);
    }

    /// <summary>Ends when the game's clock has moved on by this much; with <paramref name="unscaled"/> neither pause nor speed matters.</summary>
    public Task Delay(float seconds, bool unscaled = false, CancellationToken cancel = default)
    {
        double end = (unscaled ? time.unscaledNow : time.now) + seconds;
        return WaitUntil(() => (unscaled ? time.unscaledNow : time.now) >= end, cancel);
    }

    /// <summary>Tests the condition once a frame. An exception of the condition ends the task with it.</summary>
    public Task WaitUntil(Func<bool> condition, CancellationToken cancel = default)
    {
        if (cancel.IsCancellationRequested)
            return Task.FromCanceled(cancel);
        var item = new Waiting(condition, cancel);
        lock (waiting)
            waiting.Add(item);
        return item.Task;
    }

    internal void Run(FramePhase phase)
    {
        var list = hooks[(int)phase];
        for (int i = 0; i < list.Count; i++)
        {
            try
            {
                list[i]();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    internal void RunPosted()
    {
        int count;
        lock (waiting)
            count = waiting.Count;
        for (int i = 0, read = 0; read < count; read++)
        {
            Waiting item;
            lock (waiting)
                item = waiting[i];
            if (!item.IsOver())
            {
                i++;
                continue;
            }
            lock (waiting)
                waiting.RemoveAt(i);
        }
        context.Run();
    }

    public void Dispose() => SynchronizationContext.SetSynchronizationContext(before);

    sealed class Hook(List<Action> list, Action action) : IDisposable
    {
        public void Dispose() => list.Remove(action);
    }

    sealed class Waiting(Func<bool> condition, CancellationToken cancel)
    {
        readonly TaskCompletionSource done = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public Task Task => done.Task;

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
