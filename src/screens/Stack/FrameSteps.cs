namespace Hollin.Screens;

/// <summary>Runs an action for each item in each frame, in the order in which the items were added. Items can be added and removed meanwhile.</summary>
sealed class FrameSteps<T>(Action<T, float> step)
    where T : class
{
    readonly List<T?> items = [];

    public void Add(object item)
    {
        if (item is T fitting)
            items.Add(fitting);
    }

    public void Remove(object item)
    {
        if (item is T fitting && items.IndexOf(fitting) is >= 0 and var index)
            items[index] = null;
    }

    public void Run(float seconds)
    {
        int left = 0,
            count = items.Count;
        for (int i = 0; i < items.Count; i++)
        {
            if (items[i] is { } item && i < count && item is not PartModule { IsEnabled: false })
                Call(item, seconds);
            if (items[i] is { } still)
                items[left++] = still;
        }
        items.RemoveRange(left, items.Count - left);
    }

    void Call(T item, float seconds)
    {
        try
        {
            step(item, seconds);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
