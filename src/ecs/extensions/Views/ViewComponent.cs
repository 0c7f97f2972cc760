namespace Loam.ECS;

public enum DestroyViewBehaviour : byte
{
    /// <summary>The view goes when the entity no longer asks for it.</summary>
    DestroyWithEntity = 0,

    /// <summary>The view only leaves the entity and stays in the scene as it is.</summary>
    LeaveOnScene = 1,
}

/// <summary>What view an entity wants. Two are equal when entity id and source are: that is all a picture depends on.</summary>
public struct ViewInfo : IEquatable<ViewInfo>
{
    public Entity entity;
    public ViewId tessformSourceId;

    /// <summary>What the entity was first made from.</summary>
    public ConfigId<DataConfig> config;
    public Tick creationTick;
    public DestroyViewBehaviour destroyViewBehaviour;

    /// <summary>
    /// Whether an entity that has the id of the other's is the same one. After a rollback ids may go to others, who often
    /// ask for a view of the same source.
    /// </summary>
    public readonly bool IsSameRequest(in ViewInfo other) => Equals(other) && creationTick == other.creationTick && config == other.config;

    public readonly bool Equals(ViewInfo other) => entity.id == other.entity.id && tessformSourceId == other.tessformSourceId;

    public override readonly bool Equals(object? other) => other is ViewInfo info && Equals(info);

    public override readonly int GetHashCode() => entity.id;

    public static bool operator ==(ViewInfo a, ViewInfo b) => a.Equals(b);

    public static bool operator !=(ViewInfo a, ViewInfo b) => !a.Equals(b);

    public override readonly string ToString() => $"{entity}\nTessform Source Id: {tessformSourceId}\nCreation Tick: {creationTick}";
}

/// <summary>The request for a view. It lies in the state, so a rollback brings the right views back.</summary>
public struct ViewComponent : IStructComponent
{
    public ViewInfo viewInfo;

    /// <summary>For the view's particles.</summary>
    public uint seed;
}
