namespace Hollin.Screens;

/// <summary>
/// A rectangle of the interface with parts inside. It lives along with its screen, see <see cref="LifeHooks.OnInit"/>, and its
/// state can be read and changed without a window.
/// </summary>
public partial class Part : LifeHooks
{
    readonly List<Part> children = [];
    List<Part>? drawn;

    /// <summary>Drawn in their order, the last one on top. Setting it replaces them all.</summary>
    public IReadOnlyList<Part> Children
    {
        get => children;
        set
        {
            RemoveAll();
            foreach (var child in value)
                Add(child);
        }
    }

    public Part? Parent { get; private set; }

    /// <summary>The screen that holds the part; null before it is put into one.</summary>
    public Screen? Screen => this as Screen ?? Parent?.Screen;

    internal ScreenStack? Host => Screen?.Window;

    public void Add(Part child) => Insert(children.Count, child);

    public void Insert(int index, Part child)
    {
        if (child.Parent != null || child is Screen)
            throw new InvalidOperationException($"{child} has a place already. Remove it there first.");
        children.Insert(index, child);
        child.Parent = this;
        NoteOrder();
        InvalidateLayout();
        if (State >= PartState.Initialized && State < PartState.DeInitializing)
            child.Initialize();
        if (IsOnScreen)
            child.JoinShow(immediately: false);
    }

    /// <summary>Takes the part out and ends its life; a removed part is not used again.</summary>
    public void Remove(Part child)
    {
        if (child.Parent != this)
            return;
        child.End();
        if (!children.Remove(child))
            return;
        child.Parent = null;
        NoteOrder();
        InvalidateLayout();
    }

    public void RemoveAll()
    {
        while (children.Count > 0)
            Remove(children[^1]);
    }

    /// <summary>Parts of a higher order are drawn over their neighbours; the layout does not change.</summary>
    public int DrawOrder
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Parent?.NoteOrder();
            RepaintAll();
        }
    }

    /// <summary>Moves a child in the drawing order; the highest index lies on top.</summary>
    public void Move(Part child, int index)
    {
        int from = children.IndexOf(child);
        if (from < 0 || from == index)
            return;
        children.RemoveAt(from);
        children.Insert(index, child);
        NoteOrder();
        InvalidateLayout();
        child.RepaintAll();
    }

    /// <summary>This part and everything in it, in drawing order.</summary>
    public IEnumerable<Part> Walk()
    {
        yield return this;
        foreach (var child in children)
        foreach (var part in child.Walk())
            yield return part;
    }

    /// <summary>The first part of the type in here, this one included; null when there is none.</summary>
    public T? Find<T>(Func<T, bool>? fits = null)
        where T : class => Walk().OfType<T>().FirstOrDefault(p => fits == null || fits(p));

    public IEnumerable<T> FindAll<T>()
        where T : class => Walk().OfType<T>();

    /// <summary>The part is the given one or lies somewhere inside of it.</summary>
    public bool IsIn(Part outer)
    {
        for (var part = this; part != null; part = part.Parent)
            if (part == outer)
                return true;
        return false;
    }

    /// <summary>The children from the lowest to the topmost.</summary>
    internal List<Part> DrawList => drawn ??= children.TrueForAll(static c => c.DrawOrder == 0) ? children : [.. children.OrderBy(static c => c.DrawOrder)];

    void NoteOrder() => drawn = null;

    public override string ToString() => GetType().Name;
}
