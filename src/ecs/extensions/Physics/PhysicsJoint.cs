using Hollin;

namespace Loam.ECS;

public enum JointType : byte
{
    /// <summary>The anchors stay together.</summary>
    BallAndSocket = 1,

    /// <summary>The bodies move as one.</summary>
    Fixed = 2,

    /// <summary>The bodies turn about one axis.</summary>
    Hinge = 3,

    /// <summary>The anchors stay between two distances of each other.</summary>
    LimitedDistance = 4,
}

/// <summary>Where a joint sits on a body.</summary>
public struct BodyFrame
{
    /// <summary>In the body's own space.</summary>
    public float3 position;

    /// <summary>In the body's own space, of unit length; for hinges.</summary>
    public float3 axis;
}

/// <summary>Ties two bodies together. Stands on an entity of its own, with <see cref="PhysicsConstrainedBodyPair"/>.</summary>
public struct PhysicsJoint : IStructComponent
{
    public JointType type;
    public BodyFrame bodyAFromJoint;
    public BodyFrame bodyBFromJoint;

    /// <summary>How body B is turned as seen from body A; for fixed joints.</summary>
    public quaternion rotation;

    /// <summary>Units; for limited distances.</summary>
    public float minDistance;
    public float maxDistance;
}

/// <summary>The bodies of a joint. An empty entity stands for the world.</summary>
public struct PhysicsConstrainedBodyPair : IStructComponent
{
    public Entity EntityA;
    public Entity EntityB;
}
