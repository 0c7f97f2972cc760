namespace Orrery.Gameplay;

/// <summary>The unit waits for its order until the player finishes the drag.</summary>
public struct PlayerOrderGroupWait : IStructComponent
{
    public Entity rectEntity;
    public OrderType orderType;
    public float3 lastTargetPos;
    public bool isSingle;
    public Entity targetEntity;
    public bool oneFirst;
}
