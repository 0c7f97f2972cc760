using System.Runtime.CompilerServices;

namespace Hollin;

/// <summary>What <see cref="FrameLoop.ToMain"/> returns, to be awaited at once.</summary>
public readonly struct ThreadSwitch(FrameLoop frame) : INotifyCompletion
{
    public ThreadSwitch GetAwaiter() => this;

    public bool IsCompleted => frame.isMainThread;

    public void GetResult() { }

    public void OnCompleted(Action continuation) => frame.Post(continuation);
}
