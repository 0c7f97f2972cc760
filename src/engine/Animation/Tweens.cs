namespace Hollin;

/// <summary>All running tweens. They advance just before the scripts' update, in the order of their start. Main thread only.</summary>
public sealed class Tweens
{
    readonly GameTime time;
    readonly List<Tween> running = [];

    internal Tweens(GameTime time) => this.time = time;

    public Tween Start(Tween tween)
    {
        if (tween.isStarted)
            throw new InvalidOperationException("A tween runs once. Make a new one.");
        tween.isStarted = true;
        running.Add(tween);
        if (tween.delay <= 0f)
            Update(tween);
        return tween;
    }

    public bool IsRunning(object tag) => running.Exists(t => !t.isOver && Equals(t.tag, tag));

    /// <summary>Ends the tweens with this tag where they are and runs their <see cref="Tween.cancel"/>.</summary>
    public void Stop(object tag) => End(tag, static t => t.cancel?.Invoke());

    /// <summary>Ends them where they are and tells nobody.</summary>
    public void StopSilently(object tag) => End(tag, static _ => { });

    /// <summary>Puts them at their end at once and runs their <see cref="Tween.complete"/>.</summary>
    public void Complete(object tag) =>
        End(
            tag,
            static t =>
            {
                t.progress = t.reflect ? 0f : 1f;
                t.update?.Invoke(t.value);
                t.complete?.Invoke();
            }
        );

    internal void Advance()
    {
        int count = running.Count,
            left = 0;
        for (int i = 0; i < running.Count; i++)
        {
            var tween = running[i];
            // One that another has just started has had its first update.
            if (i < count && !tween.isOver)
                Advance(tween);
            if (!tween.isOver)
                running[left++] = tween;
        }
        running.RemoveRange(left, running.Count - left);
    }

    void Advance(Tween tween)
    {
        if (tween.tag is Sceneprop { isDestroyed: true } or Scenescript { isDestroyed: true })
        {
            tween.isOver = true;
            return;
        }
        // What goes back and forth for ever only breathes.
        float delta =
            !tween.unscaled ? time.delta
            : tween is { loop: true, reflect: true } ? time.calmDelta
            : time.unscaledDelta;
        if (tween.waited < tween.delay)
        {
            tween.waited += delta;
            if (tween.waited < tween.delay)
                return;
            delta = tween.waited - tween.delay;
        }
        bool isDone = tween.Advance(delta);
        Update(tween);
        if (!isDone || tween.isOver)
            return;
        tween.isOver = true;
        Run(tween, static t => t.complete?.Invoke());
    }

    void End(object tag, Action<Tween> step)
    {
        for (int i = 0; i < running.Count; i++)
        {
            var tween = running[i];
            if (tween.isOver || !Equals(tween.tag, tag))
                continue;
            tween.isOver = true;
            Run(tween, step);
        }
    }

    static void Update(Tween tween)
    {
        if (tween.update != null)
            Run(tween, static t => t.update!(t.value));
    }

    // A tween that fails would fail in each frame.
    static void Run(Tween tween, Action<Tween> step)
    {
        try
        {
            step(tween);
        }
        catch (Exception e)
        {
            tween.isOver = true;
            Log.Exception(e);
        }
    }
}
