namespace Hollin.Screens;

/// <summary>
/// A row, column or grid whose items are of several kinds, such as the lines of a form. Build it anew whenever its
/// content changes: items of the same kind are used again.
/// </summary>
public class MixedList : Part
{
    readonly List<Part> items = [];

    /// <summary>The items in use.</summary>
    public IReadOnlyList<Part> Items => items;

    /// <param name="fill">Gets the item before it is shown.</param>
    public T AddItem<T>(Action<T> fill) where T : Part, new()
    {
        var pooled = ChildList.Find(c => c is T && !items.Contains(c)) as T;
        var item = pooled ?? new T();
        item.HoldBack();
        if (pooled == null)
            Add(item);
        else
            Move(item, ChildList.Count - 1);
        items.Add(item);
        fill(item);
        item.JoinFilled(immediately: pooled != null);
        return item;
    }

    public void Clear()
    {
        foreach (var item in items)
        {
            item.Hide(immediately: true);
            item.ReturnToPool();
        }
        items.Clear();
    }
}
