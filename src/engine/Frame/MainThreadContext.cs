using System.Collections.Concurrent;

namespace Hollin;

/// <summary>Brings awaiting code back to the main thread.</summary>
sealed class MainThreadContext : SynchronizationContext
{
    readonly ConcurrentQueue<(SendOrPostCallback, object?)> queue = new();
    readonly int thread = Environment.CurrentManagedThreadId;

    public override void Post(SendOrPostCallback callback, object? state) => queue.Enqueue((callback, state));

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (Environment.CurrentManagedThreadId == thread)
        {
            callback(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(_ =>
        {
            callback(state);
            done.Set();
        }, null);
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>Runs what is queued now, and what that queues: an awaiting chain goes as far as it can within one frame.</summary>
    public void Run()
    {
        while (queue.TryDequeue(out var item))
        {
            try
            {
                item.Item1(item.Item2);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
