using R3;

namespace Hollin;

/// <summary>Lets observables use the engine's frames.</summary>
sealed class ObservableFrames(GameTime time) : FrameProvider
{
    readonly List<IFrameRunnerWorkItem> items = [],
        incoming = [];

    public override long GetFrameCount() => time.frameCount;

    public override void Register(IFrameRunnerWorkItem callback)
    {
        lock (incoming)
            incoming.Add(callback);
    }

    public void Run()
    {
        lock (incoming)
        {
            items.AddRange(incoming);
            incoming.Clear();
        }
        int left = 0;
        for (int i = 0; i < items.Count; i++)
            if (items[i] is var item && TryMoveNext(item))
                items[left++] = item;
        items.RemoveRange(left, items.Count - left);
    }

    bool TryMoveNext(IFrameRunnerWorkItem item)
    {
        try
        {
            return item.MoveNext(time.frameCount);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return false;
        }
    }
}
