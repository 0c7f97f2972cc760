using System.Runtime.CompilerServices;

namespace Orrery.Gameplay;

/// <summary>Text inside a component: up to 125 bytes of UTF-8. Longer text is cut between two characters.</summary>
public struct FixedString128 : IEquatable<FixedString128>
{
    ushort length;
    Bytes bytes;

    public FixedString128(string text) => length = FixedText.Write(text, bytes);

    public static implicit operator FixedString128(string text) => new(text);

    public override readonly string ToString() => FixedText.Read(bytes, length);

    public readonly bool Equals(FixedString128 other) => ((ReadOnlySpan<byte>)bytes)[..length].SequenceEqual(((ReadOnlySpan<byte>)other.bytes)[..other.length]);

    public override readonly bool Equals(object? other) => other is FixedString128 text && Equals(text);

    public override readonly int GetHashCode() => FixedText.Hash(bytes, length);

    [InlineArray(126)]
    struct Bytes
    {
        byte first;
    }
}
