namespace Hollin.Screens;

/// <summary>A scrolling list of any length. Only the visible rows exist, and they are filled again as they scroll into view.</summary>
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

    /// <summary>The existing rows by index.</summary>
    public IReadOnlyDictionary<int, T> Visible => rows.Live;

    /// <summary>Space between rows.</summary>
    public float RowGap
    {
        get => rows.Gap;
        init => rows.Gap = value;
    }

    /// <summary>Rows exist this far beyond the view, for rows that paint outside of their area.</summary>
    public float Reach
    {
        get => rows.Reach;
        init => rows.Reach = value;
    }

    /// <param name="size">Height of a row, or width in a horizontal list. Asked again by <see cref="Refresh"/>.</param>
    public void SetItems(int count, Func<int, float> size, Action<T, int> fill) => rows.Set(count, size, fill);

    public void SetItems(int count, float size, Action<T, int> fill) => rows.Set(count, _ => size, fill);

    /// <summary>Asks for all sizes again and fills the visible rows again.</summary>
    public void Refresh() => rows.Refresh();

    /// <summary>Distance of the row from the start of the list, in units.</summary>
    public float GetOffset(int index) => rows.GetOffset(index);

    /// <param name="align">Position of the row in the view: 0 for the start, 0.5 for the middle.</param>
    public void ScrollTo(int index, float align = 0, bool smoothly = false)
    {
        Stack?.Layout();
        var room = Size - Padding.Size;
        float free = (rows.IsHorizontal ? room.x : room.y) - rows.SizeOf(index);
        float offset = GetOffset(index) - free * align;
        MoveTo(rows.IsHorizontal ? new float2(offset, 0) : new float2(0, offset), smoothly);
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
        float[] offsets = [0];

        public ScrollView View = null!;
        public float Reach;

        public int Count => offsets.Length - 1;
        public bool IsHorizontal => isHorizontal;
        public IReadOnlyDictionary<int, T> Live => live;

        public float GetOffset(int index) => offsets[math.clamp(index, 0, Count)];

        public float SizeOf(int index) => offsets[index + 1] - offsets[index] - Gap;

        public void Set(int count, Func<int, float> size, Action<T, int> newFill)
        {
            (sizeOf, fill) = (size, newFill);
            offsets = new float[count + 1];
            Refresh();
        }

        public void Refresh()
        {
            for (int i = 0; i < Count; i++)
                offsets[i + 1] = offsets[i] + sizeOf(i) + Gap;
            // Existing rows are kept, because a press that has started on one would be lost.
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

        /// <summary>Creates the rows that have come into view and removes the others.</summary>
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
            float length = math.max(0, offsets[^1] - Gap),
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

        int Find(float offset)
        {
            int index = Array.BinarySearch(offsets, offset);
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
            item.KeepHidden();
            if (!isPooled)
                Add(item);
            live[index] = item;
            fill!(item, index);
            item.ShowFilled(immediately: true);
            Place(item, index);
        }

        void Place(T item, int index) =>
            item.Arrange(isHorizontal ? new Rect(offsets[index], 0, SizeOf(index), Size.y) : new Rect(0, offsets[index], Size.x, SizeOf(index)));
    }
}
