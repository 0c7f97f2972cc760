using Hollin;
using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;
using Jitter2.LinearMath;

namespace Loam.ECS;

sealed partial class PhysicsCore
{
    /// <summary>Strong enough to hold any body in place.</summary>
    const float holdingTorque = 1e9f;

    /// <summary>Nothing happens when a body is missing or neither can move.</summary>
    public void AddJoint(in Entity entity)
    {
        var pair = entity.Read<PhysicsConstrainedBodyPair>();
        var a = pair.EntityA.IsEmpty() ? world.NullBody : GetBody(pair.EntityA);
        var b = pair.EntityB.IsEmpty() ? world.NullBody : GetBody(pair.EntityB);
        if (a == null || b == null || a == b || a.MotionType == MotionType.Static && b.MotionType == MotionType.Static)
            return;
        var joint = entity.Read<PhysicsJoint>();
        var anchorA = Place(a, joint.bodyAFromJoint.position);
        var anchorB = Place(b, joint.bodyBFromJoint.position);
        switch (joint.type)
        {
            case JointType.LimitedDistance:
                KeepDistance(a, b, anchorA, anchorB, joint);
                break;
            case JointType.Fixed:
                HoldTogether(a, b, anchorA, anchorB);
                var servo = world.CreateConstraint<AngularServo>(a, b);
                servo.Initialize(joint.rotation.ToJQuaternion());
                servo.MaximumTorque = holdingTorque;
                break;
            case JointType.Hinge:
                HoldTogether(a, b, anchorA, anchorB);
                // A second point on the axis leaves only the turn about it.
                HoldTogether(
                    a,
                    b,
                    Place(a, joint.bodyAFromJoint.position + joint.bodyAFromJoint.axis),
                    Place(b, joint.bodyBFromJoint.position + joint.bodyBFromJoint.axis)
                );
                break;
            default:
                HoldTogether(a, b, anchorA, anchorB);
                break;
        }
    }

    void HoldTogether(RigidBody a, RigidBody b, JVector anchorA, JVector anchorB)
    {
        var socket = world.CreateConstraint<BallSocket>(a, b);
        socket.Initialize(anchorA);
        socket.Anchor2 = anchorB;
    }

    void KeepDistance(RigidBody a, RigidBody b, JVector anchorA, JVector anchorB, in PhysicsJoint joint)
    {
        float now = (anchorB - anchorA).Length();
        var limit = world.CreateConstraint<DistanceLimit>(a, b);
        limit.Initialize(anchorA, anchorB, new LinearLimit(joint.minDistance - now, joint.maxDistance - now));
    }

    static JVector Place(RigidBody body, in float3 local) => body.Position + (body.Orientation.ToQuaternion() * local).ToJVector();
}

static class JitterConversions
{
    public static JVector ToJVector(this in float3 v) => new(v.x, v.y, v.z);

    public static float3 ToFloat3(this in JVector v) => new(v.X, v.Y, v.Z);

    public static JQuaternion ToJQuaternion(this in quaternion q) => new(q.x, q.y, q.z, q.w);

    public static quaternion ToQuaternion(this in JQuaternion q) => new(q.X, q.Y, q.Z, q.W);
}
