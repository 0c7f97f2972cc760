namespace Orrery.Gameplay;

/// <summary>All that one unit's step needs, copied side by side so that many units can be computed at once.</summary>
struct MovingUnit
{
    public Entity entity;
    public float3 position;
    public NavMeshAgentProperties properties;
    public float unitRadius;
    public float maxSpeed;
    public Layer layer;
    public bool isAttacking,
        isMoving,
        canAttackOnMove,
        hasPath;

    public NavMeshAgent agent;
    public NavMeshAgentPath path;
    public CurrentMovementData movement;

    // What the step decides. Neighbours read the agent as it was before, so its path direction and radius wait here too.
    public float3 target;
    public float2 pathVelocity;
    public float radius;
    public bool stop,
        moves,
        removeIdle,
        asksForPath;
    public float3 pathTarget;
}

/// <summary>A building that units walk around.</summary>
struct MovementObstacle
{
    public float3 position;
    public float radius;
    public Layer layer;
}
