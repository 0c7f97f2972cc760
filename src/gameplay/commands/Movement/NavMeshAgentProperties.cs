namespace Orrery.Gameplay;

public struct NavMeshAgentProperties : IStructComponent
{
    /// <summary>The agent type of the navigation mesh, which determines the distance between the unit's paths and obstacles.</summary>
    public int agentTypeId;

    /// <summary>Areas that the unit can cross, with one bit each.</summary>
    public int areas;

    /// <summary>Radius of a standing unit.</summary>
    public float radiusIdle;

    /// <summary>Radius of a moving unit.</summary>
    public float radiusMove;

    /// <summary>Radius that the unit keeps free from others in the same layer if possible: about half of its visible size.</summary>
    public float radiusRoom;

    /// <summary>World units per second squared.</summary>
    public float acceleration;

    /// <summary>Radians per second.</summary>
    public float rotationSpeed;

    /// <summary>Distance at which a corner counts as reached.</summary>
    public float stoppingDistance;

    /// <summary>Distance at which the end of the path counts as reached.</summary>
    public float stoppingDistanceLastPoint;

    /// <summary>If an idle unit is pushed farther than this, it returns.</summary>
    public float maxPushDistance;

    /// <summary>Seconds until a pushed unit returns.</summary>
    public float pushTimeToReturn;

    /// <summary>After standing for this many seconds, the unit's position becomes its idle position.</summary>
    public float timeToSetIdlePosition;

    /// <summary>Minimum time between two path requests while the unit moves, in seconds.</summary>
    public float repathTime;
}
