using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Hears when the part's content has changed; the part tells all of its listeners.</summary>
public abstract class ChangesListenerModule : PartModule
{
    public virtual void OnChange() { }
}

/// <summary>Sets or clears a tutorial tag when something has changed.</summary>
public sealed class SetRuntimeTutorialState(string key, SetRuntimeTutorialState.StateAction action) : ChangesListenerModule
{
    public enum StateAction
    {
        Add,
        Remove,
    }

    public override void OnChange()
    {
        if (action == StateAction.Add)
            Metagame.tutorialState.AddState(key);
        else
            Metagame.tutorialState.RemoveState(key);
    }
}
