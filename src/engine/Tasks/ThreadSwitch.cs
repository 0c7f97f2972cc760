using System.Runtime.CompilerServices;

namespace Hollin;

/// <summary>What <see cref="FrameLoop.ToMain"/> and <see cref="FrameLoop.ToWorker"/> return, to be awaited at once.</summary>
public readonly struct ThreadSwitch(FrameLoop frame, bool toMain) : INotifyCompletion
{
    public ThreadSwitch GetAwaiter() => this;

    public bool IsCompleted => frame.isMainThread == toMain;

    public void GetResult() { }

    public void OnCompleted(Action continuation)
    {
        if (toMain)
            frame.Post(continuation);
        else
            ThreadPool.QueueUserWorkItem(static next => next(), continuation, preferLocal: false);
    }
}
