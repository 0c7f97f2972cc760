using System.Collections.Concurrent;

namespace Hollin;

/// <summary>Lets awaiting code continue on the main thread.</summary>
sealed class MainThreadContext : SynchronizationContext
{
    const int maxRounds = 100;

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
    /// Runs everything that is queued, including new work, so that a chain of awaits gets as far as it can within a frame. A chain that never ends
    /// continues in the next one.
    /// </summary>
    public void Run()
    {
        for (int round = 0; round < maxRounds && !queue.IsEmpty; round++)
        for (int left = queue.Count; left > 0 && queue.TryDequeue(out var item); left--)
            Run(item.Item1, item.Item2);
    }

    /// <summary>Returns whether work was queued before the timeout.</summary>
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
