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

    private protected void Open(Part target)
    {
        if (showHighlightScreen)
            window = ScreenStack.current.Show<TutorialHighlightScreen>(screen => screen.OnParametersPass(target, highlightSizeOffset));
    }

    private protected void Close()
    {
        highlight?.Hide();
        window?.Hide();
        window = null;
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
        Open(Part);
        if (lockObject)
        {
            ScreenStack.current.LockInput(Part, OnPressed);
        }
        else if (Part is Button button && heard == null)
        {
            heard = button;
            button.Pressed += OnPressed;
        }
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
    /// <param name="callback">Runs when the player has used the item.</param>
    public void Activate(Part item, Action? callback = null)
    {
        Open(item);
        if (lockObject)
            ScreenStack.current.LockInput(item, () =>
            {
                Close();
                callback?.Invoke();
            });
        if (highlight is not { Parent: { } parent })
            return;
        // Over the item's middle, whatever the highlight's own place is.
        (highlight.Anchor, highlight.Pivot) = (Place.TopLeft, Place.Center);
        highlight.Offset = parent.FromScreen(item.ScreenBounds.center) - parent.Padding.TopLeft;
        highlight.Show();
    }
}

/// <summary>Found by its tag from authored tutorials.</summary>
public sealed class TutorialButtonTagComponentModule(string tag) : TutorialButtonModule
{
    public string uiTag => tag;
}

/// <inheritdoc cref="TutorialButtonTagComponentModule"/>
public sealed class TutorialListTagComponentModule(string tag) : TutorialListModule
{
    public string uiTag => tag;
}
