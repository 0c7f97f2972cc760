using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>
/// A button, or a list's item, that a tutorial can point at: everything else goes dark and cannot be used until the
/// player has pressed it.
/// </summary>
public abstract class TutorialTargetModule : PartModule
{
    TutorialHighlightScreen? window;

    /// <summary>Darkens the rest of the screen.</summary>
    public bool showHighlightScreen { get; init; } = true;

    /// <summary>The hole in the darkness is this much larger than the target.</summary>
    public float2 highlightSizeOffset { get; init; }

    /// <summary>Nothing else can be used meanwhile.</summary>
    public bool lockObject { get; init; } = true;

    /// <summary>An arrow or a frame that shows only meanwhile; hide it by default.</summary>
    public Part? highlight { get; init; }

    /// <summary>Said beside the target.</summary>
    public TextRef? words { get; set; }

    internal Part Target => Part;

    private protected void Open(Part target)
    {
        window?.Hide();
        ScreenStack.current.PointerDown -= GiveWay;
        if (!lockObject)
            ScreenStack.current.PointerDown += GiveWay;
        if (showHighlightScreen)
            window = ScreenStack.current.Show<TutorialHighlightScreen>(screen => screen.OnParametersPass(target, highlightSizeOffset, words));
    }

    private protected void Close()
    {
        ScreenStack.current.PointerDown -= GiveWay;
        highlight?.Hide();
        window?.Hide();
        window = null;
    }

    // Without a lock the player may go elsewhere. The darkness doesn't follow him, and stays when he only looks into a window
    // that lies over it.
    void GiveWay(float2 point)
    {
        if (Part.Screen is { HasFocus: true })
            Close();
    }

    /// <summary>Puts a mark over the middle of another part, wherever the mark's own place is.</summary>
    internal static void PlaceOver(Part mark, Part target)
    {
        if (mark.Parent is not { } parent)
            return;
        (mark.Anchor, mark.Pivot) = (Place.TopLeft, Place.Center);
        mark.Offset = parent.FromScreen(target.ScreenBounds.center) - (mark.IsFloating ? float2.zero : parent.Padding.TopLeft);
    }
}

/// <summary>On a button.</summary>
public class TutorialButtonModule : TutorialTargetModule
{
    Action? onButtonCallback;
    Button? heard;

    /// <param name="callback">Runs when the player has pressed the button.</param>
    public void Activate(Action? callback = null)
    {
        onButtonCallback = callback;
        if (lockObject)
        {
            ScreenStack.current.LockInput(Part, OnPressed, Close);
        }
        else if (Part is Button button && heard == null)
        {
            // Without a lock, the next press counts.
            heard = button;
            button.Pressed += OnPressed;
        }
        Open(Part);
        highlight?.Show();
    }

    void OnPressed()
    {
        if (heard != null)
            heard.Pressed -= OnPressed;
        heard = null;
        Close();
        onButtonCallback?.Invoke();
    }
}

/// <summary>On a list, for one of its items.</summary>
public class TutorialListModule : TutorialTargetModule
{
    Part? locked;

    /// <param name="callback">Runs when the player has used the item.</param>
    public void Activate(Part item, Action? callback = null)
    {
        if (locked != null)
            ScreenStack.current.CancelLock(locked);
        if (lockObject)
            ScreenStack.current.LockInput(
                locked = item,
                () =>
                {
                    Close();
                    callback?.Invoke();
                },
                Close
            );
        Open(item);
        if (highlight == null)
            return;
        PlaceOver(highlight, item);
        highlight.Show();
    }
}

/// <summary>Found by its tag from authored tutorials.</summary>
public sealed class TutorialButtonTagComponentModule(string tag) : TutorialButtonModule
{
    /// <summary>Empty while the button is none to point at.</summary>
    public string uiTag { get; set; } = tag;
}

/// <inheritdoc cref="TutorialButtonTagComponentModule"/>
public sealed class TutorialListTagComponentModule(string tag) : TutorialListModule
{
    public string uiTag => tag;
}
