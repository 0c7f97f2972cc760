using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Reads a component type by entity id, for jobs that use many such references. It contains no address, so it never becomes invalid.</summary>
public readonly struct RegRefRO<T>
    where T : struct, IComponentBase
{
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Has(int id, State state) => state.Has<T>(new Entity(id, 0));

    /// <summary>Empty if the entity doesn't have the component.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref readonly T Value(int id, State state) => ref state.Read<T>(new Entity(id, 0));
}

/// <summary>Like <see cref="RegRefRO{T}"/>, but also writes. A job may only write to existing components of its own entities.</summary>
public readonly struct RegRefRW<T>
    where T : struct, IComponentBase
{
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Has(int id, State state) => state.Has<T>(new Entity(id, 0));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref T Value(int id, State state) => ref state.Get<T>(state.storage.GetEntityById(id));
}
