namespace Hollin;

/// <summary>Reuses temporary render targets by size.</summary>
public sealed class TargetPool : IDisposable
{
    // Enough for the pictures of one screen. A higher limit would only keep targets that aren't needed after the window was resized.
    const long maxBytes = 96 << 20;

    // The most recently used target is the last one.
    readonly List<RenderTarget> free = [];
    long bytes;

    /// <summary>The target still contains an old picture.</summary>
    public RenderTarget Take(int width, int height, bool withDepth = true)
    {
        int at = Find(width, height, withDepth);
        if (at < 0)
            return new RenderTarget(width, height, withDepth, name: "pooled");
        return Remove(at);
    }

    /// <summary>Creates a target in advance.</summary>
    /// <returns>False if there already is one.</returns>
    public bool Prepare(int width, int height)
    {
        if (Find(width, height, withDepth: true) >= 0)
            return false;
        Return(new RenderTarget(width, height, name: "pooled"));
        return true;
    }

    public void Return(RenderTarget target)
    {
        free.Add(target);
        bytes += BytesOf(target);
        // The newest target is kept, whatever its size.
        while (bytes > maxBytes && free.Count > 1)
            Remove(0).Dispose();
    }

    // Called in every frame, so it mustn't allocate.
    int Find(int width, int height, bool withDepth)
    {
        int at = free.Count - 1;
        while (at >= 0 && (free[at].size != new int2(width, height) || free[at].depth != null != withDepth))
            at--;
        return at;
    }

    RenderTarget Remove(int at)
    {
        var target = free[at];
        free.RemoveAt(at);
        bytes -= BytesOf(target);
        return target;
    }

    static long BytesOf(RenderTarget target) => (target.depth == null ? 4L : 8L) * target.width * target.height;

    public void Dispose()
    {
        foreach (var target in free)
            target.Dispose();
        free.Clear();
        bytes = 0;
    }
}
