using System.Collections.Concurrent;

namespace Hollin;

/// <summary>Brings awaiting code back to the main thread.</summary>
sealed class MainThreadContext : SynchronizationContext
{
    const int mostRounds = 100;

    readonly ConcurrentQueue<(SendOrPostCallback, object?)> queue = new();
    readonly AutoResetEvent arrived = new(initialState: false);
    readonly int thread = Environment.CurrentManagedThreadId;

    public override void Post(SendOrPostCallback callback, object? state)
    {
        queue.Enqueue((callback, state));
        arrived.Set();
    }

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (Environment.CurrentManagedThreadId == thread)
        {
            callback(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(
            _ =>
            {
                try
                {
                    callback(state);
                }
                finally
                {
                    done.Set();
                }
            },
            null
        );
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>
    /// Runs what is queued now, and what that queues: an awaiting chain goes as far as it can within one frame. One that
    /// never ends goes on in the next.
    /// </summary>
    public void Run()
    {
        for (int round = 0; round < mostRounds && !queue.IsEmpty; round++)
        for (int left = queue.Count; left > 0 && queue.TryDequeue(out var item); left--)
            Run(item.Item1, item.Item2);
    }

    /// <summary>Whether something has been queued before the time was over.</summary>
    public bool WaitForWork(int milliseconds) => !queue.IsEmpty || (arrived.WaitOne(milliseconds) && !queue.IsEmpty);

    static void Run(SendOrPostCallback callback, object? state)
    {
        try
        {
            callback(state);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
