namespace Hollin;

public sealed partial class FrameLoop
{
    TaskCompletionSource? endOfFrame;

    /// <summary>
    /// Calls the step periodically with numbers from 0, for the first time after one period, until the result is disposed or the token is cancelled. It
    /// runs at most once per frame, so long frames skip steps. If a step throws, the exception is logged and the interval ends.
    /// </summary>
    public IDisposable Interval(float seconds, Action<int> step, bool unscaled = false, CancellationToken cancel = default)
    {
        var repeat = new Repeat(time, seconds, step, unscaled);
        WaitUntil(repeat.Step, cancel).Forget();
        return repeat;
    }

    /// <summary>Completes when this frame has been drawn, before the next one starts.</summary>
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
