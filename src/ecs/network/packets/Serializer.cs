namespace Loam.ECS;

/// <summary>
/// Converts a value to a packet: the number of bytes, the bytes, and the names of the structures in it. Peers exchange one <see cref="HistoryEvent"/> per
/// packet.
/// </summary>
public static class Serializer
{
    /// <summary>Much more than any command needs.</summary>
    public const int maxBytes = 4096;

    /// <summary>Longer calls are refused. This leaves room for the packet that cancels a call, which contains it.</summary>
    public const int maxCallBytes = maxBytes - 128;

    const int initialBytes = 256;

    // After the length and the type of the value.
    const int tickOffset = 4 + 1;

    public static byte[] PackStatic<T>(T value, Serializers serializers)
        where T : notnull
    {
        var body = new Packer(serializers, new SerializerStream(initialBytes));
        body.PackInternal(value);
        var packet = new SerializerStream(initialBytes);
        byte[] bytes = body.stream.ToArray();
        packet.Write(bytes.Length);
        packet.Write(bytes);
        body.PackTypes(packet);
        return packet.ToArray();
    }

    /// <exception cref="PacketException">The packet is invalid: too long, too short, or with unregistered types.</exception>
    public static T UnpackStatic<T>(byte[] bytes, Serializers serializers)
        where T : notnull
    {
        if (bytes.Length > maxBytes)
            throw new PacketException($"It has {bytes.Length} bytes.");
        var packet = new SerializerStream(bytes);
        var body = packet.Cut(packet.Read<int>());
        var packer = new Packer(serializers, body);
        packer.UnpackTypes(packet);
        object? value = packer.UnpackInternal();
        if (body.left + packet.left > 0)
            throw new PacketException("More follows than it names.");
        return value is T wanted ? wanted : throw new PacketException($"It holds no {typeof(T).Name}.");
    }

    /// <summary>Copies the packet for another tick.</summary>
    public static byte[] WithTick(byte[] packet, Tick tick)
    {
        byte[] moved = [.. packet];
        BitConverter.TryWriteBytes(moved.AsSpan(tickOffset), tick.v);
        return moved;
    }

    /// <summary>Reads a call without its parameters, which is enough for a server between the peers.</summary>
    /// <returns>False if the packet doesn't start like a call.</returns>
    public static bool TryReadHeader(byte[] packet, out HistoryEvent call)
    {
        const int headerBytes = tickOffset + 8 + 5 * 4 + 1;
        call = default;
        if (packet.Length is < headerBytes or > maxBytes || packet[4] != (byte)TypeValue.HistoryEvent)
            return false;
        var header = new SerializerStream(packet);
        header.Read(5);
        call = HistoryEventSerializer.ReadHeader(header);
        return true;
    }
}
