using System.Runtime.CompilerServices;
using System.Text;

namespace Orrery.Gameplay;

/// <summary>Text inside a component: up to 61 bytes of UTF-8. Longer text is cut at a character's border.</summary>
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

/// <summary>Text inside a component: up to 125 bytes of UTF-8. Longer text is cut at a character's border.</summary>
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

static class FixedText
{
    // The last byte stays 0 for readers that look for the end.
    public static ushort Write(string text, Span<byte> into)
    {
        Encoding.UTF8.GetEncoder().Convert(text, into[..^1], flush: true, out _, out int used, out _);
        return (ushort)used;
    }

    public static string Read(ReadOnlySpan<byte> bytes, int length) => Encoding.UTF8.GetString(bytes[..length]);

    public static int Hash(ReadOnlySpan<byte> bytes, int length)
    {
        int hash = 17;
        foreach (byte b in bytes[..length])
            hash = unchecked(hash * 31 + b);
        return hash;
    }
}
