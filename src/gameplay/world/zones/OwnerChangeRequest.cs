namespace Orrery.Gameplay;

/// <summary>A capture in progress.</summary>
public struct OwnerChangeRequest : IStructComponent
{
    public Entity owner;
    public float timer;
    public OwnerChangeState state;
}

public enum OwnerChangeState
{
    Pause,
    Continue,
    Cancel,
}
