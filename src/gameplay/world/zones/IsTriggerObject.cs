namespace Orrery.Gameplay;

/// <summary>Made by a map trigger.</summary>
public struct IsTriggerObject : IStructComponent
{
    public Entity trigger;

    /// <summary>The place of the action that has made it.</summary>
    public int action;
}
