namespace Hollin;

public sealed partial class FrameLoop
{
    TaskCompletionSource? endOfFrame;

    /// <summary><c>await frame.ToMain();</c> goes on with the method on the main thread; first in, first out.</summary>
    public ThreadSwitch ToMain() => new(this);

    /// <summary>Runs the function on the main thread and hands its result, or its exception, to any thread that awaits it.</summary>
    public Task<T> Invoke<T>(Func<T> function)
    {
        var done = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        Post(() =>
        {
            try
            {
                done.SetResult(function());
            }
            catch (Exception e)
            {
                done.SetException(e);
            }
        });
        return done.Task;
    }

    /// <summary>
    /// Calls the step again and again, for the first time after one period, with numbers from 0, until the result is
    /// disposed or the token ends it. At most once a frame: what a long frame missed is left out. A step that throws is logged and the last.
    /// </summary>
    public IDisposable Interval(float seconds, Action<int> step, bool unscaled = false, CancellationToken cancel = default)
    {
        var repeat = new Repeat(time, seconds, step, unscaled);
        WaitUntil(repeat.Step, cancel).Forget();
        return repeat;
    }

    /// <summary>Ends when this frame has been drawn, still within it.</summary>
    public Task EndOfFrame()
    {
        if (isDisposed)
            return Task.FromCanceled(new CancellationToken(canceled: true));
        return (endOfFrame ??= new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)).Task;
    }

    internal void Finish()
    {
        if (endOfFrame is not { } waited)
            return;
        endOfFrame = null;
        waited.SetResult();
        context.Run();
    }

    sealed class Repeat(GameTime time, float seconds, Action<int> step, bool unscaled) : IDisposable
    {
        double next = (unscaled ? time.unscaledNow : time.now) + seconds;
        int count;
        bool isDisposed;

        public bool Step()
        {
            double now = unscaled ? time.unscaledNow : time.now;
            if (isDisposed || now < next)
                return isDisposed;
            next = next + seconds > now ? next + seconds : now + seconds;
            step(count++);
            return isDisposed;
        }

        public void Dispose() => isDisposed = true;
    }
}
