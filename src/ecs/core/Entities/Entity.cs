using System.Runtime.CompilerServices;

namespace Loam.ECS;

[Flags]
public enum EntityFlag : byte
{
    None = 0,

    /// <summary>The entity is removed at the end of the tick.</summary>
    OneShot = 1,

    /// <summary>The entity is removed at the end of the tick in which it loses its last component.</summary>
    DestroyWithoutComponents = 2,
}

/// <summary>
/// Identifies an entity. Ids are reused, and the generation distinguishes an entity from earlier ones with the same id. Writing to a removed entity
/// changes the one that has its id now, or will get it next, so check <see cref="IsAlive()"/> for stored entities.
/// </summary>
public struct Entity : IEquatable<Entity>, IComparable<Entity>
{
    public const ushort GENERATION_ZERO = 0;

    public static readonly Entity Empty = default;
    public static readonly Entity Null = default;

    public int id;

    /// <summary>0 for no entity.</summary>
    public ushort generation;

    /// <summary>Only creates the value, not an entity.</summary>
    // PERF: a single write of 8 bytes. After two smaller ones the processor stalls when the value is copied, which takes 25 ns instead of 12 for each entity
    // of a loop.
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

    /// <summary>No entity. A removed entity isn't empty, see <see cref="IsAlive()"/>.</summary>
    public readonly bool IsEmpty() => generation == GENERATION_ZERO;

    /// <summary>Whether exactly this entity exists in the current state of the current world.</summary>
    public readonly bool IsAlive() => generation != GENERATION_ZERO && Worlds.current.currentState!.storage.IsAlive(id, generation);

    /// <summary>Like <see cref="IsAlive()"/>, but false without a world or a state.</summary>
    public readonly bool IsAliveWithBoundsCheck() =>
        generation != GENERATION_ZERO && Worlds.currentWorld?.currentState is { } state && state.storage.IsAlive(id, generation);

    /// <summary>Increases with each change of the entity's components. Only 16 bits are used.</summary>
    public readonly uint GetVersion() => IsEmpty() ? 0u : Worlds.currentWorld?.currentState?.storage.VersionOf(id) ?? 0u;

    public readonly bool Equals(Entity other) => id == other.id && generation == other.generation;

    public override readonly bool Equals(object? other) => other is Entity entity && Equals(entity);

    public override readonly int GetHashCode() => id ^ generation;

    /// <summary>Only compares ids.</summary>
    public readonly int CompareTo(Entity other) => id.CompareTo(other.id);

    public override readonly string ToString() => $"Entity Id: {id} Gen: {generation} Ver: {GetVersion()}";

    public static bool operator ==(Entity a, Entity b) => a.Equals(b);

    public static bool operator !=(Entity a, Entity b) => !a.Equals(b);
}
