using Hollin;

namespace Loam.ECS;

/// <summary>Which parts of a scene object's transform are copied to its entity.</summary>
public struct TransformProperties()
{
    public enum ApplyType
    {
        _3D = 0,
        _2D = 1,
    }

    public enum Plane
    {
        XZ = 0,
        XY = 1,
        YZ = 2,
    }

    public ApplyType type;

    /// <summary>The plane that is used for 2D.</summary>
    public Plane plane2d;
    public bool position = true;
    public bool rotation = true;
    public bool scale = true;

    public readonly void Apply(in Entity entity, Sceneprop from)
    {
        if (type == ApplyType._2D)
        {
            if (position)
                entity.SetLocalPosition2D(GetPlaneVector(from.localPosition, plane2d));
            if (rotation)
                entity.SetLocalRotation2D(GetPlaneAngle(from.localRotation, plane2d));
            if (scale)
                entity.SetLocalScale2D(GetPlaneVector(from.localScale, plane2d));
            return;
        }
        if (position)
            entity.SetLocalPosition(from.localPosition);
        if (rotation)
            entity.SetLocalRotation(from.localRotation);
        if (scale)
            entity.SetLocalScale(from.localScale);
    }

    public static float2 GetPlaneVector(in float3 vector, Plane plane) =>
        plane switch
        {
            Plane.XZ => vector.XZ(),
            Plane.XY => vector.XY(),
            _ => vector.YZ(),
        };

    /// <summary>The angle around the plane's normal, from 0 to 360 degrees.</summary>
    public static float GetPlaneAngle(in quaternion rotation, Plane plane)
    {
        var angles = rotation.eulerAngles;
        return plane switch
        {
            Plane.XZ => angles.y,
            Plane.XY => angles.z,
            _ => angles.x,
        };
    }
}
