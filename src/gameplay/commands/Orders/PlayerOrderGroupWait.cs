namespace Orrery.Gameplay;

/// <summary>The unit waits for the end of the drag that orders it.</summary>
public struct PlayerOrderGroupWait : IStructComponent
{
    public Entity rectEntity;
    public OrderType orderType;
    public float3 lastTargetPos;
    public bool isSingle;
    public Entity targetEntity;
    public bool oneFirst;
}
