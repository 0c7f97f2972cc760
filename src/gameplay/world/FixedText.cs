using System.Text;

namespace Orrery.Gameplay;

static class FixedText
{
    // The last byte is always 0, for readers that expect a terminator.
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
