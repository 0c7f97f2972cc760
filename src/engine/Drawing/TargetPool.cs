namespace Hollin;

/// <summary>Render targets for a while: a returned one serves the next who wants its size.</summary>
public sealed class TargetPool : IDisposable
{
    // Enough for a few pictures in a screen; more would only keep memory that a resized window no longer needs.
    const int most = 6;

    readonly List<RenderTarget> free = [];

    /// <summary>With depth. What it shows is left over from before.</summary>
    public RenderTarget Take(int width, int height)
    {
        int at = Find(width, height);
        if (at < 0)
            return new RenderTarget(width, height, name: "pooled");
        var target = free[at];
        free.RemoveAt(at);
        return target;
    }

    /// <summary>Makes one that can be taken later.</summary>
    /// <returns>False when there is one.</returns>
    public bool Prepare(int width, int height)
    {
        if (Find(width, height) >= 0)
            return false;
        GiveBack(new RenderTarget(width, height, name: "pooled"));
        return true;
    }

    public void GiveBack(RenderTarget target)
    {
        free.Add(target);
        if (free.Count <= most)
            return;
        free[0].Dispose();
        free.RemoveAt(0);
    }

    // Some take one in every frame, so nothing is allocated here.
    int Find(int width, int height)
    {
        int at = free.Count - 1;
        while (at >= 0 && free[at].size != new int2(width, height))
            at--;
        return at;
    }

    public void Dispose()
    {
        foreach (var target in free)
            target.Dispose();
        free.Clear();
    }
}
