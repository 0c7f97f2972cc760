using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Items at equal distances on a line that scrolls sideways, and how far the player has come between them.</summary>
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

    /// <param name="itemWidth">What stands on an item may be wider.</param>
    /// <param name="ends">Free room before the first item and behind the last.</param>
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

    /// <summary>Moves along with the player's place; anchored to the left edge.</summary>
    public Part? pointer
    {
        get;
        init
        {
            if ((field = value) != null)
                Add(field);
        }
    }

    /// <summary>Lies over the items, as the line lies under them.</summary>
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

    /// <summary>The items that exist now, by their index.</summary>
    public IReadOnlyDictionary<int, T> Visible => list.Visible;

    /// <summary>From the beginning of the track to its end.</summary>
    public float TotalLength => ends.Size.x + Count * itemWidth + math.max(0, Count - 1) * gap;

    /// <summary>Where the player stands, from 0 to 1 of the whole length.</summary>
    public float Position => TotalLength > 0 ? reached / TotalLength : 0;

    public float CentreOf(int index) => ends.Left + index * (itemWidth + gap) + itemWidth / 2;

    public void SetItems(int count, Action<T, int> fill) => list.SetItems(count, itemWidth, fill);

    /// <summary>Fills the visible items anew.</summary>
    public void Refresh() => list.Refresh();

    /// <summary>Moves the player's place, smoothly when it is seen.</summary>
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

    /// <summary>Brings a place into the middle, as far as the track goes.</summary>
    public void ScrollTo(float place, bool smoothly = false)
    {
        ScreenStack.current.Layout();
        list.MoveTo(new float2(place - Size.x / 2, 0), smoothly);
        FollowScroll();
    }

    /// <summary>As near to the middle as the track's ends let it come.</summary>
    public bool IsInMiddle(float place) => math.abs(math.clamp(place - Size.x / 2, 0, list.Range.x) - list.Position.x) < 1;

    /// <summary>Where a score lies between the items that have one.</summary>
    /// <param name="points">Scores and the places where they are reached, in any order.</param>
    /// <param name="end">Of the way behind the last one, which is a quarter of its score long.</param>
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
        // At the track's ends it stays whole.
        if (pointer == null)
            return;
        float room = pointer.Size.x / 2 + Theme.Margin;
        pointer.Shift = new float2(math.max(line.Start + room, math.min(line.Reached, line.End - room)), 0);
    }
}
