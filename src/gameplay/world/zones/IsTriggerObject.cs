namespace Orrery.Gameplay;

/// <summary>The entity was created by a map trigger.</summary>
public struct IsTriggerObject : IStructComponent
{
    public Entity trigger;

    /// <summary>Index of the action that created it.</summary>
    public int action;
}
