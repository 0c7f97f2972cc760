namespace Hollin;

/// <summary>Render targets for a while: a returned one serves the next who wants its size.</summary>
public sealed class TargetPool : IDisposable
{
    // Enough for the pictures of a screen; more would only keep memory that a resized window no longer needs.
    const long mostBytes = 96 << 20;

    // The one that was used last stands last.
    readonly List<RenderTarget> free = [];
    long bytes;

    /// <summary>What it shows is left over from before.</summary>
    public RenderTarget Take(int width, int height, bool withDepth = true)
    {
        int at = Find(width, height, withDepth);
        if (at < 0)
            return new RenderTarget(width, height, withDepth, name: "pooled");
        return Remove(at);
    }

    /// <summary>Makes one that can be taken later.</summary>
    /// <returns>False when there is one.</returns>
    public bool Prepare(int width, int height)
    {
        if (Find(width, height, withDepth: true) >= 0)
            return false;
        GiveBack(new RenderTarget(width, height, name: "pooled"));
        return true;
    }

    public void GiveBack(RenderTarget target)
    {
        free.Add(target);
        bytes += BytesOf(target);
        // The newest one is kept however large it is.
        while (bytes > mostBytes && free.Count > 1)
            Remove(0).Dispose();
    }

    // Some take one in every frame, so nothing is allocated here.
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
