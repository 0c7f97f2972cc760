using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>A capture in progress.</summary>
public struct OwnerChangeRequest : IStructComponent
{
    public Entity owner;
    public float timer;
    public OwnerChangeState state;
}

/// <summary>A capture that runs out.</summary>
public struct StopOwnerChangeRequest : IStructComponent
{
    public float timer;
}

public enum OwnerChangeState
{
    Pause,
    Continue,
    Cancel,
}

/// <summary>Can be captured.</summary>
public struct IsUnitCatchable : IStructComponent;

/// <summary>The mist that hides the object.</summary>
public struct ObjectMistZone : IStructComponent
{
    public Entity mistZone;
}

public struct IsDrop : IStructComponent;

/// <summary>Made by a map trigger.</summary>
public struct IsTriggerObject : IStructComponent;

/// <summary>The last-seen copy of a building, for one player.</summary>
public struct IsShadowCopy : IStructComponent
{
    public Entity entity;
    public Entity player;
    public ViewId tessformSourceId;
}
