namespace Hollin.Screens;

/// <summary>
/// A row, column or grid of equal parts, as many as there are things to show. Items that are no longer needed wait in
/// a pool, so that showing ten again costs nothing.
/// </summary>
public class ListPart<T>(Func<T> create) : Part where T : Part
{
    readonly List<T> items = [];

    /// <summary>The items in use.</summary>
    public IReadOnlyList<T> Items => items;

    public int Count => items.Count;
    public T this[int index] => items[index];

    /// <summary>Makes it this many items and fills each of them. Items keep their places when the number changes.</summary>
    /// <param name="done">Runs when all items exist and are filled.</param>
    public void SetItems(int count, Action<T, int> fill, Action? done = null)
    {
        SetCount(count);
        for (int i = 0; i < items.Count; i++)
            fill(items[i], i);
        done?.Invoke();
    }

    public void SetItems<TValue>(IReadOnlyList<TValue> values, Action<T, TValue> fill) => SetItems(values.Count, (item, i) => fill(item, values[i]));

    public void SetCount(int count)
    {
        while (items.Count > count)
        {
            var item = items[^1];
            items.RemoveAt(items.Count - 1);
            item.Hide(immediately: true);
            item.ReturnToPool();
        }
        while (items.Count < count)
        {
            // Those in the pool are the children behind the ones in use.
            var item = items.Count < ChildList.Count ? (T)ChildList[items.Count] : Create();
            items.Add(item);
            item.Show(immediately: true);
        }
    }

    public void Clear() => SetCount(0);

    T Create()
    {
        var item = create();
        Add(item);
        return item;
    }
}
