using Hollin;

namespace Loam.ECS;

/// <summary>
/// Positions, rotations and scales of entities in the current world. World values are calculated with each call, from the entity up to its root.
/// </summary>
public static class ECSTransform3DExtensions
{
    public static void SetLocalPosition(this in Entity child, in float3 position) => child.Set(new Position { value = position });

    public static void SetLocalRotation(this in Entity child, in quaternion rotation) => child.Set(new Rotation { value = rotation });

    public static void SetLocalScale(this in Entity child, in float3 scale) => child.Set(new Scale { value = scale });

    /// <summary>In world space.</summary>
    public static float3 GetPosition(this in Entity child)
    {
        var state = Worlds.current.currentState!;
        // PERF: few entities have a parent.
        return state.Has<Container>(child) ? GetPositionInParents(state, in child) : state.Read<Position>(child).value;
    }

    static float3 GetPositionInParents(State state, in Entity child)
    {
        var position = state.Read<Position>(child).value;
        var at = child;
        while (state.TryGetLivingParent(ref at))
            position = state.Read<Position>(at).value + RotationOf(state, at) * (position * ScaleOf(state, at));
        return position;
    }

    /// <summary>In world space.</summary>
    public static quaternion GetRotation(this in Entity child)
    {
        var state = Worlds.current.currentState!;
        var rotation = RotationOf(state, child);
        var at = child;
        while (state.TryGetLivingParent(ref at))
            rotation = RotationOf(state, at) * rotation;
        return rotation;
    }

    /// <summary>Sets the position in world space. Only exact if no entity except the direct parent is scaled, and that one uniformly.</summary>
    public static void SetPosition(this in Entity child, in float3 position)
    {
        var state = Worlds.current.currentState!;
        var local = position;
        var parent = child;
        if (state.TryGetLivingParent(ref parent))
            local = Inverse(parent.GetRotation()) * ((position - parent.GetPosition()) * parent.GetInvScale_INTERNAL());
        child.SetLocalPosition(local);
    }

    /// <summary>Sets the rotation in world space.</summary>
    public static void SetRotation(this in Entity child, in quaternion rotation)
    {
        var parent = child;
        bool hasParent = Worlds.current.currentState!.TryGetLivingParent(ref parent);
        child.SetLocalRotation(hasParent ? Inverse(parent.GetRotation()) * rotation : rotation);
    }

    /// <summary>The entity's own scale.</summary>
    public static float3 GetScale_INTERNAL(this in Entity entity) => ScaleOf(Worlds.current.currentState!, entity);

    /// <summary>The inverse of the entity's own scale. An axis of 0 stays 0.</summary>
    public static float3 GetInvScale_INTERNAL(this in Entity entity)
    {
        var scale = entity.GetScale_INTERNAL();
        return new float3(Invert(scale.x), Invert(scale.y), Invert(scale.z));
    }

    internal static float Invert(float scale) => scale == 0f ? 0f : 1f / scale;

    static quaternion RotationOf(State state, in Entity entity) => state.Has<Rotation>(entity) ? state.Read<Rotation>(entity).value : quaternion.identity;

    static float3 ScaleOf(State state, in Entity entity) => state.Has<Scale>(entity) ? state.Read<Scale>(entity).value : float3.one;

    static quaternion Inverse(in quaternion q)
    {
        float by = 1f / (q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
        return new quaternion(-q.x * by, -q.y * by, -q.z * by, q.w * by);
    }
}
