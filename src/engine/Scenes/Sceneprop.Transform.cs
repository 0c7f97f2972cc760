namespace Hollin;

public sealed partial class Sceneprop
{
    float3 ownPosition;
    quaternion ownRotation = quaternion.identity;
    float3 ownScale = float3.one;
    float4x4 worldMatrix = float4x4.identity;
    quaternion worldRotation = quaternion.identity;
    bool isTransformCurrent = true;

    /// <summary>Increases each time the object's transform in the world changes, also through its parents.</summary>
    public int transformVersion { get; private set; }

    public float3 localPosition
    {
        get => ownPosition;
        set
        {
            ownPosition = value;
            InvalidateTransform();
        }
    }

    public quaternion localRotation
    {
        get => ownRotation;
        set
        {
            ownRotation = value;
            InvalidateTransform();
        }
    }

    public float3 localScale
    {
        get => ownScale;
        set
        {
            ownScale = value;
            InvalidateTransform();
        }
    }

    public float3 position
    {
        get => localToWorld.translation;
        set => localPosition = parent == null ? value : parent.WorldToLocal(value);
    }

    public quaternion rotation
    {
        get
        {
            UpdateTransform();
            return worldRotation;
        }
        set => localRotation = parent == null ? value : parent.rotation.conjugate * value;
    }

    /// <summary>The product of all scales up to the root. Only exact if rotated parents are scaled uniformly.</summary>
    public float3 worldScale => parent == null ? ownScale : parent.worldScale * ownScale;

    public float4x4 localToWorld
    {
        get
        {
            UpdateTransform();
            return worldMatrix;
        }
    }

    public float3 forward => rotation * float3.forward;

    /// <summary>A single call instead of two, for objects that move in each frame.</summary>
    public void SetPositionAndRotation(float3 newPosition, quaternion newRotation)
    {
        ownPosition = parent == null ? newPosition : parent.WorldToLocal(newPosition);
        ownRotation = parent == null ? newRotation : parent.rotation.conjugate * newRotation;
        InvalidateTransform();
    }

    public float3 WorldToLocal(float3 point)
    {
        var turned = rotation.conjugate * (point - position);
        var scale = worldScale;
        return new float3(Divide(turned.x, scale.x), Divide(turned.y, scale.y), Divide(turned.z, scale.z));
    }

    /// <param name="keepWorldPlace">False keeps the local values, so that the object moves with its new parent.</param>
    public void SetParent(Sceneprop? newParent, bool keepWorldPlace = true)
    {
        if (newParent == parent || isDestroyed)
            return;
        if (newParent is { isDestroyed: true })
            throw new InvalidOperationException($"\"{newParent.name}\" has been destroyed and cannot carry \"{name}\".");
        for (var at = newParent; at != null; at = at.parent)
            if (at == this)
                throw new ArgumentException($"\"{name}\" cannot stand under its own child \"{newParent!.name}\".");
        var (p, r, s) = (position, rotation, worldScale);
        siblings?.Remove(this);
        parent = newParent;
        siblings = newParent != null ? newParent.ChildrenToChange() : scene?.roots;
        siblings?.Add(this);
        if (newParent != null && newParent.scene != scene)
            SetScene(newParent.scene);
        if (keepWorldPlace)
        {
            var above = newParent?.worldScale ?? float3.one;
            ownScale = new float3(Divide(s.x, above.x), Divide(s.y, above.y), Divide(s.z, above.z));
            SetPositionAndRotation(p, r);
        }
        InvalidateTransform();
        RefreshAll();
    }

    static float Divide(float value, float by) => by == 0f ? 0f : value / by;

    void InvalidateTransform()
    {
        transformVersion++;
        if (!isTransformCurrent && childList.Count == 0)
            return;
        isTransformCurrent = false;
        foreach (var child in childList)
            child.InvalidateTransform();
    }

    void UpdateTransform()
    {
        if (isTransformCurrent)
            return;
        worldMatrix = float4x4.Trs(ownPosition, ownRotation, ownScale);
        worldRotation = ownRotation;
        if (parent != null)
        {
            worldMatrix = parent.localToWorld * worldMatrix;
            worldRotation = parent.worldRotation * ownRotation;
        }
        isTransformCurrent = true;
    }
}
