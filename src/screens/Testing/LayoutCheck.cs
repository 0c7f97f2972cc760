using System.Globalization;

namespace Hollin.Screens.Testing;

/// <summary>
/// Finds everything that a player couldn't read or press in this window: texts that are cut or too small, and texts and controls that leave the window or
/// overlap.
/// </summary>
public sealed class LayoutCheck
{
    /// <summary>Capitals of this size are 7 pixels high.</summary>
    const float minLetterPixels = 10.5f;

    // Lines have free space above and below their letters, and controls have round corners.
    const float slack = 3;

    readonly record struct Item(Part Part, Rect Place, Rect Seen);

    readonly ScreenStack stack;
    readonly List<Item> items = [];
    readonly List<string> faults = [];

    LayoutCheck(ScreenStack stack) => this.stack = stack;

    /// <summary>Returns one line for each fault.</summary>
    public static IReadOnlyList<string> FindFaults(ScreenStack stack)
    {
        var check = new LayoutCheck(stack);
        check.Run();
        return check.faults;
    }

    void Run()
    {
        stack.Layout();
        int first = 0;
        for (int i = 0; i < stack.OpenScreens.Count; i++)
            if (stack.OpenScreens[i] is { IsOnScreen: true, LetsPointerThrough: false })
                first = i;
        // A tip may cover everything.
        foreach (var screen in stack.OpenScreens.Skip(first).Where(static screen => screen is not TipScreen))
            Collect(screen, new Rect(0, 0, stack.CanvasSize.x, stack.CanvasSize.y));
        for (int i = 0; i < items.Count; i++)
        for (int j = i + 1; j < items.Count; j++)
            Compare(items[i], items[j]);
    }

    void Collect(Part part, Rect window)
    {
        if (!part.IsOnScreen || part.State == PartState.Hiding || part.FullOpacity < 0.05f)
            return;
        if (part is Label { Shown.Length: > 0 } label)
            CheckLabel(label, window);
        else if (part is Control && !IsBackground(part))
            Add(part, part.ScreenBounds, window);
        if (part.ClipsChildren)
            window = window.Intersect(part.ScreenBounds);
        if (window.width > 0 && window.height > 0)
            foreach (var child in part.DrawList)
                Collect(child, window);
    }

    void CheckLabel(Label label, Rect window)
    {
        var (block, at) = label.Painting;
        // Without the free space above the capitals and below the line.
        var letters = new Rect(at.x, at.y + block.LetterSize * 0.2f, block.Size.x, block.Size.y - block.LetterSize * 0.4f);
        var (from, to) = (label.ToScreen(letters.position), label.ToScreen(letters.position + letters.size));
        var area = new Rect(from.x, from.y, to.x - from.x, to.y - from.y);
        if (!Add(label, area, window))
            return;
        if (block.IsCut)
            AddFault(label, "is cut");
        float pixels = block.LetterSize * area.height / math.max(1, letters.height) * stack.PixelsPerUnit;
        if (pixels < minLetterPixels)
            AddFault(label, string.Create(CultureInfo.InvariantCulture, $"is {pixels:0.0} pixels small"));
    }

    /// <returns>False if the part is invisible, for example scrolled out of view.</returns>
    bool Add(Part part, Rect area, Rect window)
    {
        var seen = area.Intersect(window);
        if (seen.width <= 0 || seen.height <= 0)
        {
            if (!IsScrolled(part))
                AddFault(part, $"is not seen: {area}");
            return false;
        }
        if ((seen.width < area.width - slack || seen.height < area.height - slack) && !IsScrolled(part))
            AddFault(part, $"is cut by an edge: {area}, seen {seen}");
        items.Add(new Item(part, area, seen));
        return true;
    }

    void Compare(in Item below, in Item over)
    {
        var common = below.Seen.Intersect(over.Seen);
        if (common.width <= slack || common.height <= slack || over.Part.IsIn(below.Part) || below.Part.IsIn(over.Part))
            return;
        // A control's own text belongs to it.
        if (below.Part.Parent is { } owner && over.Part.IsIn(owner) && owner is Control)
            return;
        AddFault(over.Part, $"lies over {Name(below.Part)}: {common}");
    }

    // A background that takes presses, for example to close a popup.
    bool IsBackground(Part part) => part.Size.x * part.Size.y > stack.CanvasSize.x * stack.CanvasSize.y / 2;

    static bool IsScrolled(Part part)
    {
        for (var outer = part.Parent; outer != null; outer = outer.Parent)
            if (outer is ScrollView || outer is Control { ClipsChildren: true })
                return true;
        return false;
    }

    void AddFault(Part part, string fault) => faults.Add($"{Name(part)} {fault}");

    static string Name(Part part) => $"{part} in {part.Parent?.GetType().Name} of {part.Screen?.Name}";
}
