using System.Runtime.CompilerServices;

namespace Orrery.Gameplay;

/// <summary>Text inside a component: up to 61 bytes of UTF-8. Longer text is cut between two characters.</summary>
public struct FixedString64 : IEquatable<FixedString64>
{
    ushort length;
    Bytes bytes;

    public FixedString64(string text) => length = FixedText.Write(text, bytes);

    public static implicit operator FixedString64(string text) => new(text);

    public override readonly string ToString() => FixedText.Read(bytes, length);

    public readonly bool Equals(FixedString64 other) => ((ReadOnlySpan<byte>)bytes)[..length].SequenceEqual(((ReadOnlySpan<byte>)other.bytes)[..other.length]);

    public override readonly bool Equals(object? other) => other is FixedString64 text && Equals(text);

    public override readonly int GetHashCode() => FixedText.Hash(bytes, length);

    [InlineArray(62)]
    struct Bytes
    {
        byte first;
    }
}
