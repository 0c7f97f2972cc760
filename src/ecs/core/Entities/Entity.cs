using System.Runtime.CompilerServices;

namespace Loam.ECS;

[Flags]
public enum EntityFlag : byte
{
    None = 0,

    /// <summary>The entity goes at the end of the tick.</summary>
    OneShot = 1,

    /// <summary>The entity goes at the end of the tick in which it loses its last component.</summary>
    DestroyWithoutComponents = 2,
}

/// <summary>
/// Handle of an entity. Ids are reused; the generation tells a living entity from an earlier one of the same id.
/// Writing through a handle whose entity has gone changes the entity that has the id now, or gets it next: ask
/// <see cref="IsAlive()"/> before you use a handle that was stored.
/// </summary>
public struct Entity : IEquatable<Entity>, IComparable<Entity>
{
    public const ushort GENERATION_ZERO = 0;

    public static readonly Entity Empty = default;
    public static readonly Entity Null = default;

    public int id;

    /// <summary>0 means no entity.</summary>
    public ushort generation;

    /// <summary>Only builds a handle; nothing is created.</summary>
    // PERF: one write of 8 bytes. After two small ones the processor stalls when the handle is copied: 25 ns in place of 12 for each entity of a loop.
    public Entity(int id, ushort generation) => this = Unsafe.BitCast<ulong, Entity>((ulong)generation << 32 | (uint)id);

    /// <summary>Creates an entity in the current world.</summary>
    public Entity(string name)
        : this(name, EntityFlag.None) { }

    /// <inheritdoc cref="Entity(string)"/>
    public Entity(EntityFlag flags)
        : this("", flags) { }

    /// <inheritdoc cref="Entity(string)"/>
    public Entity(string name, EntityFlag flags) => this = Worlds.current.AddEntity(name, flags);

    /// <inheritdoc cref="Entity(string)"/>
    public static Entity Create(string name) => Worlds.current.AddEntity(name);

    /// <summary>No entity at all. An entity that has died is not empty: see <see cref="IsAlive()"/>.</summary>
    public readonly bool IsEmpty() => generation == GENERATION_ZERO;

    /// <summary>Whether the current world's current state holds this very entity.</summary>
    public readonly bool IsAlive() => generation != GENERATION_ZERO && Worlds.current.currentState!.storage.IsAlive(id, generation);

    /// <summary>Like <see cref="IsAlive()"/>, but false without a world or a state.</summary>
    public readonly bool IsAliveWithBoundsCheck() =>
        generation != GENERATION_ZERO && Worlds.currentWorld?.currentState is { } state && state.storage.IsAlive(id, generation);

    /// <summary>Grows, within 16 bits, with each change of the entity's components.</summary>
    public readonly uint GetVersion() => IsEmpty() ? 0u : Worlds.currentWorld?.currentState?.storage.VersionOf(id) ?? 0u;

    public readonly bool Equals(Entity other) => id == other.id && generation == other.generation;

    public override readonly bool Equals(object? other) => other is Entity entity && Equals(entity);

    public override readonly int GetHashCode() => id ^ generation;

    /// <summary>By id alone.</summary>
    public readonly int CompareTo(Entity other) => id.CompareTo(other.id);

    public override readonly string ToString() => $"Entity Id: {id} Gen: {generation} Ver: {GetVersion()}";

    public static bool operator ==(Entity a, Entity b) => a.Equals(b);

    public static bool operator !=(Entity a, Entity b) => !a.Equals(b);
}
