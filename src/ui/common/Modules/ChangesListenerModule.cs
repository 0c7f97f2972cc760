using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Called by its part whenever the part's content has changed.</summary>
public abstract class ChangesListenerModule : PartModule
{
    public virtual void OnChange() { }
}

/// <summary>Sets or clears a tutorial tag when the part changes.</summary>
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
