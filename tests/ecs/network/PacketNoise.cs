namespace Loam.ECS.Testing;

/// <summary>Makes hostile packets from valid ones: changed, cut, doubled and mixed. Equal seeds give equal packets.</summary>
sealed class PacketNoise(int seed, params byte[][] honest)
{
    static readonly TypeValue[] codes = Enum.GetValues<TypeValue>();

    readonly Random random = new(seed);

    public byte[] Next()
    {
        byte[] packet = [.. honest[random.Next(honest.Length)]];
        if (random.Next(8) == 0)
            packet = [.. packet.AsSpan(0, random.Next(packet.Length + 1)), .. honest[random.Next(honest.Length)].AsSpan(random.Next(20))];
        for (int i = random.Next(5); i >= 0 && packet.Length > 0; i--)
            packet[random.Next(packet.Length)] = random.Next(3) switch
            {
                0 => (byte)codes[random.Next(codes.Length)],
                1 => (byte)random.Next(4),
                _ => (byte)random.Next(256),
            };
        return random.Next(4) == 0 ? packet[..random.Next(packet.Length + 1)] : packet;
    }
}
