namespace Loam.ECS;

/// <summary>A type that can be attached to an entity.</summary>
public interface IComponentBase;

/// <summary>A component of the simulated state, with which it is copied and rolled back.</summary>
public interface IStructComponent : IComponentBase;

/// <summary>A component that is removed at the end of the tick. Only methods for one-shot components accept it, such as <c>SetOneShot</c>.</summary>
public interface IComponentOneShot : IComponentBase;

/// <summary>Only exists in templates, never on entities.</summary>
public interface IComponentStatic : IComponentBase;

/// <summary>Called for a component of a template when the template is applied to an entity.</summary>
public interface IComponentInitializable : IComponentBase
{
    void Initialize(in Entity entity);
}

/// <summary>
/// A component that owns memory in the state, such as a list. The storage calls these methods when the value is removed, replaced or copied to another
/// entity. A copy of the whole state doesn't need them.
/// </summary>
public interface IComponentDisposable<T> : IStructComponent
    where T : struct
{
    /// <summary>Frees the memory of this value.</summary>
    void OnDispose(ref MemoryAllocator allocator);

    /// <summary>Frees the memory of this value and takes ownership of the other's.</summary>
    void ReplaceWith(ref MemoryAllocator allocator, in T other);

    /// <summary>Makes this an independent copy of the other.</summary>
    void CopyFrom(ref MemoryAllocator allocator, in T other);
}

/// <summary>When the framework removes a component automatically.</summary>
public enum ComponentLifetime : byte
{
    /// <summary>Never.</summary>
    Infinite = 0,

    /// <summary>The component is set immediately and removed at the end of this tick, so only the systems after the one that sets it see it.</summary>
    NotifyAllSystemsBelow = 1,

    /// <summary>The component is set at the start of the next tick and removed at its end, so every system sees it once.</summary>
    NotifyAllSystems = 2,
}

public enum StorageType : byte
{
    /// <summary>The simulated state.</summary>
    Default = 0,

    /// <summary>Next to the state, and never rolled back.</summary>
    NoState = 1,
}
