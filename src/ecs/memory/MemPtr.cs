namespace Loam.ECS;

/// <summary>
/// An address inside a <see cref="MemoryAllocator"/>. It is valid in every copy of the allocator, so the state contains these instead of machine
/// addresses.
/// </summary>
public struct MemPtr(uint zoneId, uint offset) : IEquatable<MemPtr>
{
    public const int SIZE = 8;
    public static readonly MemPtr Invalid = default;

    public uint zoneId = zoneId;
    public uint offset = offset;

    /// <summary>Offset 0 is the header of a zone and never allocated.</summary>
    public readonly bool IsValid => offset != 0;

    public readonly bool Equals(MemPtr other) => zoneId == other.zoneId && offset == other.offset;

    public override readonly bool Equals(object? other) => other is MemPtr pointer && Equals(pointer);

    public override readonly int GetHashCode() => (int)(zoneId * 0x9E3779B1u ^ offset);

    public override readonly string ToString() => $"zoneId: {zoneId}, offset: {offset}";

    public static bool operator ==(MemPtr a, MemPtr b) => a.Equals(b);

    public static bool operator !=(MemPtr a, MemPtr b) => !a.Equals(b);
}
