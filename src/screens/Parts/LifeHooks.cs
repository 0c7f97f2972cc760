namespace Hollin.Screens;

/// <summary>The life cycle of parts and their modules.</summary>
public abstract class LifeHooks
{
    private protected LifeHooks() { }

    /// <summary>
    /// Called once, when the part is on a screen; children first. After it, each show calls <see cref="OnShowBegin"/>, <see cref="OnShowEnd"/> and <see
    /// cref="OnLayoutReady"/>, children first, and each hide calls <see cref="OnHideBegin"/> and <see cref="OnHideEnd"/>, children last. Modules follow
    /// their part.
    /// </summary>
    protected virtual void OnInit() { }

    /// <summary>Called once, at the end. Children last.</summary>
    protected virtual void OnDeInit() { }

    protected virtual void OnShowBegin() { }

    /// <summary>Called when the transition has ended.</summary>
    protected virtual void OnShowEnd() { }

    protected virtual void OnHideBegin() { }

    protected virtual void OnHideEnd() { }

    /// <summary>The part's screen is now the topmost one that takes the focus. Children first.</summary>
    protected virtual void OnFocusTook() { }

    /// <summary>Another screen has taken the focus, or this one is closing. Children last.</summary>
    protected virtual void OnFocusLost() { }

    /// <summary>Called once for each show, when sizes and positions are known, before the first frame is drawn.</summary>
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
