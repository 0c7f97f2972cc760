namespace Loam.ECS;

/// <summary>Marks every type that an entity can carry.</summary>
public interface IComponentBase;

/// <summary>A component of the simulated state: copied, restored and rolled back with it.</summary>
public interface IStructComponent : IComponentBase;

/// <summary>A component that goes at the end of the tick. Only the calls for one-shot components take it, such as <c>SetOneShot</c>.</summary>
public interface IComponentOneShot : IComponentBase;

/// <summary>Lives only in templates, never on entities.</summary>
public interface IComponentStatic : IComponentBase;

/// <summary>Called on a template's component when the template is applied to an entity.</summary>
public interface IComponentInitializable : IComponentBase
{
    void Initialize(in Entity entity);
}

/// <summary>
/// A component that owns memory in the state, such as a list. The storage calls these when the value goes, is replaced or
/// is copied to another entity. A copy of the whole state does not need them.
/// </summary>
public interface IComponentDisposable<T> : IStructComponent
    where T : struct
{
    /// <summary>Frees what the value owns.</summary>
    void OnDispose(ref MemoryAllocator allocator);

    /// <summary>Frees what the value owns and takes over what the other owns.</summary>
    void ReplaceWith(ref MemoryAllocator allocator, in T other);

    /// <summary>Makes this an independent copy of the other.</summary>
    void CopyFrom(ref MemoryAllocator allocator, in T other);
}

/// <summary>When the framework removes a component on its own.</summary>
public enum ComponentLifetime : byte
{
    /// <summary>Never.</summary>
    Infinite = 0,

    /// <summary>There at once, gone at the end of this tick: only the systems below the one that sets it see it.</summary>
    NotifyAllSystemsBelow = 1,

    /// <summary>Appears at the start of the next tick and is gone at its end: every system sees it once.</summary>
    NotifyAllSystems = 2,
}

public enum StorageType : byte
{
    /// <summary>The simulated state.</summary>
    Default = 0,

    /// <summary>Beside the state, never rolled back.</summary>
    NoState = 1,
}
