using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Items at equal distances on a line that scrolls sideways, and the player's position between them.</summary>
public sealed class Track<T> : Part
    where T : Part
{
    const float riseSeconds = 0.9f;

    readonly EndlessList<T> list;
    readonly TrackLine line;
    readonly Edges ends;
    readonly float itemWidth,
        gap;
    float reached;

    /// <param name="itemWidth">The content of items may be wider.</param>
    /// <param name="ends">Free space before the first and after the last item.</param>
    /// <param name="reach">How far items paint over their own width.</param>
    public Track(Func<T> create, TrackLine line, float itemWidth, float gap, Edges ends, float reach)
    {
        this.line = line;
        this.ends = ends;
        this.itemWidth = itemWidth;
        this.gap = gap;
        (Width, Height) = (Length.Fill, Length.Fill);
        Children =
        [
            line,
            list = new EndlessList<T>(create, isHorizontal: true)
            {
                RowGap = gap,
                Reach = reach,
                Padding = ends,
            },
        ];
        list.Scrolled += FollowScroll;
    }

    /// <summary>Moves with the player's position; anchored to the left edge.</summary>
    public Part? pointer
    {
        get;
        init
        {
            if ((field = value) != null)
                Add(field);
        }
    }

    /// <summary>Drawn above the items, like the line below them.</summary>
    public TrackLine? front
    {
        get;
        init
        {
            if ((field = value) != null)
                Add(field);
        }
    }

    public int Count => list.Count;

    /// <summary>The items that currently exist, by index.</summary>
    public IReadOnlyDictionary<int, T> Visible => list.Visible;

    /// <summary>From the track's start to its end.</summary>
    public float TotalLength => ends.Size.x + Count * itemWidth + math.max(0, Count - 1) * gap;

    /// <summary>The player's position, from 0 to 1 of the total length.</summary>
    public float Position => TotalLength > 0 ? reached / TotalLength : 0;

    public float CentreOf(int index) => ends.Left + index * (itemWidth + gap) + itemWidth / 2;

    public void SetItems(int count, Action<T, int> fill) => list.SetItems(count, itemWidth, fill);

    /// <summary>Updates the visible items.</summary>
    public void Refresh() => list.Refresh();

    /// <summary>Moves the player's position, animated if shown.</summary>
    public void SetReached(float place)
    {
        if (place == reached)
            return;
        if (State != PartState.Shown)
        {
            Move(place);
            return;
        }
        Animate(
            new Tween
            {
                from = reached,
                to = place,
                seconds = riseSeconds,
                ease = Ease.OutCubic,
                tag = line,
                update = Move,
            }
        );
    }

    public void ScrollToReached(bool smoothly = false) => ScrollTo(reached, smoothly);

    /// <summary>Centres a position, as far as the track allows.</summary>
    public void ScrollTo(float place, bool smoothly = false)
    {
        ScreenStack.current.Layout();
        list.MoveTo(new float2(place - Size.x / 2, 0), smoothly);
        FollowScroll();
    }

    /// <summary>Whether a position is as centred as the track allows.</summary>
    public bool IsInMiddle(float place) => math.abs(math.clamp(place - Size.x / 2, 0, list.Range.x) - list.Position.x) < 1;

    /// <summary>The position of a score between the given ones.</summary>
    /// <param name="points">Scores and their positions, in any order.</param>
    /// <param name="end">End of the way after the last score. It's a quarter of that score.</param>
    public static float PlaceOf(int score, IEnumerable<(int score, float place)> points, float end)
    {
        (int score, float place)? before = null,
            next = null;
        foreach (var point in points)
        {
            if (point.score <= score && (before == null || point.score > before.Value.score))
                before = point;
            if (point.score > score && (next == null || point.score < next.Value.score))
                next = point;
        }
        var (from, start) = before ?? (0, 0);
        var (to, stop) = next ?? (from + from / 4, end);
        return to <= from ? start : start + (stop - start) * math.clamp((score - from) / (float)(to - from), 0, 1);
    }

    protected override void ArrangeContent(Rect room)
    {
        base.ArrangeContent(room);
        FollowScroll();
    }

    void Move(float place)
    {
        reached = place;
        FollowScroll();
    }

    void FollowScroll()
    {
        float start = -list.Position.x;
        line.Follow(start, start + TotalLength, start + reached);
        front?.Follow(start, start + TotalLength, start + reached);
        // It never leaves the track.
        if (pointer == null)
            return;
        float room = pointer.Size.x / 2 + Theme.Margin;
        pointer.Shift = new float2(math.max(line.Start + room, math.min(line.Reached, line.End - room)), 0);
    }
}
