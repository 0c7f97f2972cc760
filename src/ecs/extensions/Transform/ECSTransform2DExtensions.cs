using Hollin;

namespace Loam.ECS;

/// <summary>Like <see cref="ECSTransform3DExtensions"/> for positions on a plane, which have their own components. Angles are in degrees.</summary>
public static class ECSTransform2DExtensions
{
    public static void SetLocalPosition2D(this in Entity child, in float2 position) => child.Set(new Position2D { value = position });

    public static void SetLocalRotation2D(this in Entity child, float degrees) => child.Set(new Rotation2D { value = degrees });

    public static void SetLocalScale2D(this in Entity child, in float2 scale) => child.Set(new Scale2D { value = scale });

    /// <summary>In world space.</summary>
    public static float2 GetPosition2D(this in Entity child)
    {
        var state = Worlds.current.currentState!;
        var position = state.Read<Position2D>(child).value;
        var at = child;
        while (state.TryGetLivingParent(ref at))
            position = state.Read<Position2D>(at).value + Rotate(state.Read<Rotation2D>(at).value, position * ScaleOf(state, at));
        return position;
    }

    /// <summary>In world space.</summary>
    public static float GetRotation2D(this in Entity child)
    {
        var state = Worlds.current.currentState!;
        float degrees = state.Read<Rotation2D>(child).value;
        var at = child;
        while (state.TryGetLivingParent(ref at))
            degrees += state.Read<Rotation2D>(at).value;
        return degrees;
    }

    /// <inheritdoc cref="ECSTransform3DExtensions.SetPosition"/>
    public static void SetPosition2D(this in Entity child, in float2 position)
    {
        var state = Worlds.current.currentState!;
        var local = position;
        var parent = child;
        if (state.TryGetLivingParent(ref parent))
        {
            var scale = ScaleOf(state, parent);
            var inverse = new float2(ECSTransform3DExtensions.Invert(scale.x), ECSTransform3DExtensions.Invert(scale.y));
            local = Rotate(-parent.GetRotation2D(), (position - parent.GetPosition2D()) * inverse);
        }
        child.SetLocalPosition2D(local);
    }

    /// <summary>Sets the rotation in world space.</summary>
    public static void SetRotation2D(this in Entity child, float degrees)
    {
        var parent = child;
        if (Worlds.current.currentState!.TryGetLivingParent(ref parent))
            degrees -= parent.GetRotation2D();
        child.SetLocalRotation2D(degrees);
    }

    public static float2 Rotate(float degrees, in float2 v)
    {
        float radians = degrees * math.degToRad;
        float sin = math.sin(radians);
        float cos = math.cos(radians);
        return new float2(v.x * cos - v.y * sin, v.x * sin + v.y * cos);
    }

    static float2 ScaleOf(State state, in Entity entity) => state.Has<Scale2D>(entity) ? state.Read<Scale2D>(entity).value : float2.one;
}
