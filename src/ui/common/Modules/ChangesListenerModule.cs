using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Hears when the part's content has changed; the part tells all of its listeners.</summary>
public abstract class ChangesListenerModule : PartModule
{
    public virtual void OnChange() { }
}

/// <summary>Where the tutorial keeps its tags while the game runs.</summary>
public interface IRuntimeTutorialStates
{
    void AddState(string state);
    void RemoveState(string state);
}

/// <summary>Sets or clears a tutorial tag when something has changed.</summary>
public sealed class SetRuntimeTutorialState(string key, SetRuntimeTutorialState.StateAction action) : ChangesListenerModule
{
    public enum StateAction { Add, Remove }

    /// <summary>Set by the profile's services when they have loaded.</summary>
    public static IRuntimeTutorialStates? states { get; set; }

    public override void OnChange()
    {
        if (action == StateAction.Add)
            states?.AddState(key);
        else
            states?.RemoveState(key);
    }
}
