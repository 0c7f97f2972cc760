namespace Hollin.Screens;

/// <summary>
/// A scrolling list that may be as long as it likes: only the rows that are seen exist, and they are filled anew as they
/// come into sight.
/// </summary>
public class EndlessList<T> : ScrollView
    where T : Part
{
    readonly Rows rows;

    public EndlessList(Func<T> create, bool isHorizontal = false)
        : this(new Rows(create, isHorizontal), isHorizontal) { }

    EndlessList(Rows rows, bool isHorizontal)
        : base(rows, isHorizontal ? ScrollAxes.Horizontal : ScrollAxes.Vertical)
    {
        this.rows = rows;
        rows.View = this;
    }

    public int Count => rows.Count;

    /// <summary>The rows that exist now, by their index.</summary>
    public IReadOnlyDictionary<int, T> Visible => rows.Live;

    /// <summary>Between rows.</summary>
    public float RowGap
    {
        get => rows.Gap;
        init => rows.Gap = value;
    }

    /// <summary>Rows are kept this far beyond the view's edges, for those that paint over their own.</summary>
    public float Reach
    {
        get => rows.Reach;
        init => rows.Reach = value;
    }

    /// <param name="size">Height of a row, or width in a horizontal list. Asked again by <see cref="Refresh"/>.</param>
    public void SetItems(int count, Func<int, float> size, Action<T, int> fill) => rows.Set(count, size, fill);

    public void SetItems(int count, float size, Action<T, int> fill) => rows.Set(count, _ => size, fill);

    /// <summary>Asks for all sizes again and fills the visible rows anew.</summary>
    public void Refresh() => rows.Refresh();

    /// <summary>Where the row begins, in units from the list's beginning.</summary>
    public float PlaceOf(int index) => rows.PlaceOf(index);

    /// <param name="align">Where the row is to lie: 0 at the beginning of the view, 0.5 in its middle.</param>
    public void ScrollTo(int index, float align = 0, bool smoothly = false)
    {
        Host?.Layout();
        var room = Size - Padding.Size;
        float free = (rows.IsHorizontal ? room.x : room.y) - rows.SizeOf(index);
        float place = PlaceOf(index) - free * align;
        MoveTo(rows.IsHorizontal ? new float2(place, 0) : new float2(0, place), smoothly);
    }

    private protected override void OnScrolled() => rows.Update();

    protected override void ArrangeContent(Rect room)
    {
        base.ArrangeContent(room);
        rows.Update();
    }

    sealed class Rows(Func<T> create, bool isHorizontal) : Part
    {
        readonly Dictionary<int, T> live = [];
        readonly Stack<T> pool = [];
        readonly List<int> leaving = [];
        Func<int, float> sizeOf = static _ => 0;
        Action<T, int>? fill;
        float[] places = [0];

        public ScrollView View = null!;
        public float Reach;

        public int Count => places.Length - 1;
        public bool IsHorizontal => isHorizontal;
        public IReadOnlyDictionary<int, T> Live => live;

        public float PlaceOf(int index) => places[math.clamp(index, 0, Count)];

        public float SizeOf(int index) => places[index + 1] - places[index] - Gap;

        public void Set(int count, Func<int, float> size, Action<T, int> newFill)
        {
            (sizeOf, fill) = (size, newFill);
            places = new float[count + 1];
            Refresh();
        }

        public void Refresh()
        {
            for (int i = 0; i < Count; i++)
                places[i + 1] = places[i] + sizeOf(i) + Gap;
            // Rows stay what they are, or a press that has begun on one would be lost.
            Drop(0, Count - 1);
            InvalidateLayout();
            foreach (int index in live.Keys.ToArray())
                if (live.TryGetValue(index, out var item))
                {
                    fill!(item, index);
                    Place(item, index);
                }
            Update();
        }

        /// <summary>Lets go of rows that are out of sight and makes those that have come into it.</summary>
        public void Update()
        {
            if (View.Size is not { x: > 0, y: > 0 })
                return;
            var corner = View.Position - View.Padding.TopLeft;
            float from = isHorizontal ? corner.x : corner.y,
                to = from + (isHorizontal ? View.Size.x : View.Size.y);
            int first = Find(from - Reach),
                last = math.min(Find(to + Reach), Count - 1);
            Drop(first, last);
            for (int i = first; i <= last; i++)
                if (!live.ContainsKey(i))
                    Make(i);
            foreach (var spare in pool)
                if (spare.IsShown)
                    spare.Hide(immediately: true);
        }

        protected override float2 MeasureContent(float2 room)
        {
            float length = math.max(0, places[^1] - Gap),
                across = 0;
            foreach (var item in live.Values)
                across = math.max(across, isHorizontal ? item.Measure(room).y : item.Measure(room).x);
            return isHorizontal ? new float2(length, float.IsFinite(room.y) ? room.y : across) : new float2(float.IsFinite(room.x) ? room.x : across, length);
        }

        protected override void ArrangeContent(Rect room)
        {
            foreach (var (index, item) in live)
                Place(item, index);
        }

        int Find(float place)
        {
            int index = Array.BinarySearch(places, place);
            return math.clamp(index >= 0 ? index : ~index - 1, 0, Count);
        }

        void Drop(int first, int last)
        {
            foreach (int index in live.Keys)
                if (index < first || index > last)
                    leaving.Add(index);
            foreach (int index in leaving)
            {
                live.Remove(index, out var item);
                item!.ReturnToPool();
                pool.Push(item);
            }
            leaving.Clear();
        }

        void Make(int index)
        {
            bool isPooled = pool.TryPop(out var item);
            item ??= create();
            item.HoldBack();
            if (!isPooled)
                Add(item);
            live[index] = item;
            fill!(item, index);
            item.JoinFilled(immediately: true);
            Place(item, index);
        }

        void Place(T item, int index) =>
            item.Arrange(isHorizontal ? new Rect(places[index], 0, SizeOf(index), Size.y) : new Rect(0, places[index], Size.x, SizeOf(index)));
    }
}
