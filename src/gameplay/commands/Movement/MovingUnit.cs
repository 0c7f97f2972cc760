namespace Orrery.Gameplay;

/// <summary>All data for a unit's step, copied to one place so that many units can be calculated at once.</summary>
struct MovingUnit
{
    public Entity entity;
    public float3 position;
    public NavMeshAgentProperties properties;
    public float unitRadius;
    public float maxSpeed;
    public Layer layer;
    public bool isAttacking,
        wasMoving,
        canAttackOnMove,
        hasPath;

    public NavMeshAgent agent;
    public NavMeshAgentPath path;
    public CurrentMovementData movement;

    // The results of the step. Other units read the agent's previous state, so its new path direction and radius are also stored here for now.
    public float3 newPosition;
    public float2 pathVelocity;
    public float radius;
    public bool stop,
        waits,
        moves,
        removeIdle,
        asksForPath;
    public float3 pathTarget;
}

/// <summary>A building that units avoid.</summary>
struct MovementObstacle
{
    public float3 position;
    public float radius;
    public Layer layer;
}
