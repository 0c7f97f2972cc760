using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>
/// Reads one component type by entity id, for records of many such references that jobs use. It keeps no address, so it is
/// never out of date.
/// </summary>
public readonly struct RegRefRO<T>
    where T : struct, IComponentBase
{
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Has(int id, State state) => state.Has<T>(new Entity(id, 0));

    /// <summary>An empty value when the entity lacks the component.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref readonly T Value(int id, State state) => ref state.Read<T>(new Entity(id, 0));
}

/// <summary>Like <see cref="RegRefRO{T}"/>, and writes. Jobs write only to entities that have the component, each to its own.</summary>
public readonly struct RegRefRW<T>
    where T : struct, IComponentBase
{
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Has(int id, State state) => state.Has<T>(new Entity(id, 0));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref T Value(int id, State state) => ref state.Get<T>(state.storage.GetEntityById(id));
}
