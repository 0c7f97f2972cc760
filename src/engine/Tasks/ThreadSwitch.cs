using System.Runtime.CompilerServices;

namespace Hollin;

/// <summary>The result of <see cref="FrameLoop.ToMain"/>. Await it immediately.</summary>
public readonly struct ThreadSwitch(FrameLoop frame) : INotifyCompletion
{
    public ThreadSwitch GetAwaiter() => this;

    public bool IsCompleted => frame.isMainThread;

    public void GetResult() { }

    public void OnCompleted(Action continuation) => frame.Post(continuation);
}
