namespace Orrery.Gameplay;

/// <summary>A unit's steering state, which is kept between ticks.</summary>
public struct NavMeshAgent : IStructComponent
{
    public float radius;
    public float maxSpeed;
    public float speed;
    public float2 direction;
    public float2 pathVelocity;
    public float targetHeight;
    public float2 avoidanceVelocity;
    public float2 cohesionVelocity;
    public float2 alignmentVelocity;
    public float2 navMeshBoundsVelocity;
    public float2 nearestNavMeshPoint;
    public float2 targetVelocity;
    public float2 velocity;
    public float repathTimer;
    public byte returnToIdle;
    public float pushTimerToReturn;
    public float idlePositionTimerSet;
    public float3 idlePosition;
}
