namespace Loam.ECS;

public enum DestroyViewBehaviour : byte
{
    /// <summary>The view is removed when the entity no longer has it.</summary>
    DestroyWithEntity = 0,

    /// <summary>The view is only detached from the entity and stays in the scene.</summary>
    LeaveOnScene = 1,
}

/// <summary>The view that an entity requests. Two are equal if entity id and source are, because the look depends on nothing else.</summary>
public struct ViewInfo : IEquatable<ViewInfo>
{
    public Entity entity;
    public ViewId tessformSourceId;

    /// <summary>The config from which the entity was created.</summary>
    public ConfigId<DataConfig> config;
    public Tick creationTick;
    public DestroyViewBehaviour destroyViewBehaviour;

    /// <summary>
    /// Whether two entities with the same id are the same one. After a rollback, another entity can have the id, often with a view of the same source.
    /// </summary>
    public readonly bool IsSameRequest(in ViewInfo other) => Equals(other) && creationTick == other.creationTick && config == other.config;

    public readonly bool Equals(ViewInfo other) => entity.id == other.entity.id && tessformSourceId == other.tessformSourceId;

    public override readonly bool Equals(object? other) => other is ViewInfo info && Equals(info);

    public override readonly int GetHashCode() => entity.id;

    public static bool operator ==(ViewInfo a, ViewInfo b) => a.Equals(b);

    public static bool operator !=(ViewInfo a, ViewInfo b) => !a.Equals(b);

    public override readonly string ToString() => $"{entity}\nTessform Source Id: {tessformSourceId}\nCreation Tick: {creationTick}";
}

/// <summary>The request for a view. It is part of the state, so that a rollback restores the right views.</summary>
public struct ViewComponent : IStructComponent
{
    public ViewInfo viewInfo;

    /// <summary>The random seed for the view's particles.</summary>
    public uint seed;
}
