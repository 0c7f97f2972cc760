namespace Hollin;

public static class TaskExtensions
{
    /// <summary>Doesn't wait for the task. An exception is logged, or passed to <paramref name="failed"/>. A cancellation is ignored.</summary>
    public static async void Forget(this Task task, Action<Exception>? failed = null)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException)
        {
            return;
        }
        catch (Exception e)
        {
            (failed ?? LogFailure)(e);
        }
    }

    public static async Task<bool> EndsCancelled(this Task task)
    {
        await task.ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.SuppressThrowing);
        if (task.IsFaulted)
            await task;
        return task.IsCanceled;
    }

    /// <summary>For a task that can still run when the program ends. Nobody awaits it then, and its exception isn't logged.</summary>
    public static TTask IgnoreLateFailure<TTask>(this TTask task)
        where TTask : Task
    {
        task.ContinueWith(
            static ended => _ = ended.Exception,
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default
        );
        return task;
    }

    static void LogFailure(Exception e) => Log.Exception(e);
}
