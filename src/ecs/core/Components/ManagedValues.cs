namespace Loam.ECS;

/// <summary>Values of a component type that contains references. They are stored outside of the state's memory and copied one by one.</summary>
abstract class ManagedValues
{
    public abstract void CopyFrom(ManagedValues other);
}

sealed class ManagedValues<T> : ManagedValues
    where T : struct
{
    // Pages never move, so references stay valid while the storage grows.
    const int pageBits = 5;
    const int pageSize = 1 << pageBits;

    T[][] pages = [];

    public ref T this[int index]
    {
        get
        {
            int page = index >> pageBits;
            if (page >= pages.Length)
                Grow(page + 1);
            return ref pages[page][index & (pageSize - 1)];
        }
    }

    public override void CopyFrom(ManagedValues other)
    {
        var source = ((ManagedValues<T>)other).pages;
        Grow(source.Length);
        for (int i = 0; i < pages.Length; i++)
        {
            if (i < source.Length)
                source[i].CopyTo(pages[i], 0);
            else
                Array.Clear(pages[i]);
        }
    }

    void Grow(int pageCount)
    {
        if (pageCount <= pages.Length)
            return;
        int had = pages.Length;
        Array.Resize(ref pages, pageCount);
        for (int i = had; i < pageCount; i++)
            pages[i] = new T[pageSize];
    }
}
