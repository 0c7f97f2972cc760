namespace Hollin.Screens;

/// <summary>A row, column or grid of equal parts, one for each item to show. Unused parts wait in a pool, so that showing ten again is cheap.</summary>
public class ListPart<T>(Func<T> create) : Part
    where T : Part
{
    readonly List<T> items = [];

    /// <summary>The parts in use.</summary>
    public IReadOnlyList<T> Items => items;

    public int Count => items.Count;
    public T this[int index] => items[index];

    /// <summary>Shows this many parts and fills each of them. Existing parts keep their positions.</summary>
    /// <param name="done">Runs when all parts exist and are filled.</param>
    public void SetItems(int count, Action<T, int> fill, Action? done = null)
    {
        Shorten(count);
        for (int i = 0; i < items.Count; i++)
            fill(items[i], i);
        while (items.Count < count)
            AddItem(fill);
        done?.Invoke();
    }

    public void SetItems<TValue>(IReadOnlyList<TValue> values, Action<T, TValue> fill) => SetItems(values.Count, (item, i) => fill(item, values[i]));

    public void SetCount(int count)
    {
        Shorten(count);
        while (items.Count < count)
            AddItem(null);
    }

    public void Clear() => SetCount(0);

    void Shorten(int count)
    {
        while (items.Count > count)
        {
            var item = items[^1];
            items.RemoveAt(items.Count - 1);
            item.Hide(immediately: true);
            item.ReturnToPool();
        }
    }

    // Filled before it is shown, because its hooks may need the data.
    void AddItem(Action<T, int>? fill)
    {
        // Pooled parts are the children after those in use.
        bool isPooled = items.Count < ChildList.Count;
        var item = isPooled ? (T)ChildList[items.Count] : create();
        item.KeepHidden();
        if (!isPooled)
            Add(item);
        items.Add(item);
        try
        {
            fill?.Invoke(item, items.Count - 1);
        }
        finally
        {
            item.ShowFilled(immediately: isPooled);
        }
    }
}
