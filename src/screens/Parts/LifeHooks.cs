namespace Hollin.Screens;

/// <summary>What parts and their modules hear of a part's life.</summary>
public abstract class LifeHooks
{
    private protected LifeHooks() { }

    /// <summary>
    /// Once, when the part has a screen; its children come first. Then each time it is shown <see cref="OnShowBegin"/>,
    /// <see cref="OnShowEnd"/> and <see cref="OnLayoutReady"/>, children first, and each time it is hidden
    /// <see cref="OnHideBegin"/> and <see cref="OnHideEnd"/>, children last. Modules follow their part.
    /// </summary>
    protected virtual void OnInit() { }

    /// <summary>Once, at the end. Children last.</summary>
    protected virtual void OnDeInit() { }

    protected virtual void OnShowBegin() { }

    /// <summary>The transition is over.</summary>
    protected virtual void OnShowEnd() { }

    protected virtual void OnHideBegin() { }

    protected virtual void OnHideEnd() { }

    /// <summary>The part's screen is now the topmost one that takes the focus. Children first.</summary>
    protected virtual void OnFocusTook() { }

    /// <summary>Another screen has taken the focus, or this one is closing. Children last.</summary>
    protected virtual void OnFocusLost() { }

    /// <summary>Once for each show, when sizes and places are known and before the first picture.</summary>
    protected virtual void OnLayoutReady() { }

    private protected void Call(WindowEvent what)
    {
        switch (what)
        {
            case WindowEvent.OnInitialize:
                OnInit();
                break;
            case WindowEvent.OnDeInitialize:
                OnDeInit();
                break;
            case WindowEvent.OnShowBegin:
                OnShowBegin();
                break;
            case WindowEvent.OnShowEnd:
                OnShowEnd();
                break;
            case WindowEvent.OnHideBegin:
                OnHideBegin();
                break;
            case WindowEvent.OnHideEnd:
                OnHideEnd();
                break;
            case WindowEvent.OnLayoutReady:
                OnLayoutReady();
                break;
            case WindowEvent.OnFocusTook:
                OnFocusTook();
                break;
            case WindowEvent.OnFocusLost:
                OnFocusLost();
                break;
        }
    }
}
