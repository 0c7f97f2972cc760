namespace Hollin;

public static class TaskExtensions
{
    /// <summary>Lets the task go on by itself. A failure is logged, or handed to <paramref name="failed"/>; a cancellation is none.</summary>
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

    /// <summary><c>if (await frame.Delay(1, cancel: token).EndsCancelled()) return;</c> Other failures still throw.</summary>
    public static async Task<bool> EndsCancelled(this Task task)
    {
        await task.ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.SuppressThrowing);
        if (task.IsFaulted)
            await task;
        return task.IsCanceled;
    }

    /// <summary>The program may end before this task does. Then nobody waits for it any more, and its failure is none.</summary>
    public static TTask MayOutliveUs<TTask>(this TTask task)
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
