namespace Loam.ECS;

/// <summary>The quality of a <see cref="LocalLink"/>. Times are in steps of the link.</summary>
public readonly record struct LinkQuality
{
    /// <summary>Minimum time until a packet arrives.</summary>
    public int delay { get; init; }

    /// <summary>Maximum additional time. It is random for each packet, so packets can overtake each other.</summary>
    public int jitter { get; init; }

    /// <summary>
    /// Share of packets and acknowledgements that are lost, from 0 to less than 1. Lost packets are sent again until they are acknowledged, so some arrive
    /// twice.
    /// </summary>
    public float loss { get; init; }

    /// <summary>How long a sender waits for an acknowledgement.</summary>
    public int resendAfter { get; init; }
}

/// <summary>Connects peers within the process. The same seed causes the same errors at the same steps.</summary>
public sealed class LocalLink(LinkQuality quality, uint seed)
{
    readonly List<Peer> peers = [];
    uint random = Math.Max(1, seed);
    int now;

    /// <summary>Connects another peer. Each one sends to all others.</summary>
    /// <param name="order">The peer's number.</param>
    /// <param name="isGuarded">See <see cref="ITransporter.isGuarded"/>. This link itself checks nothing.</param>
    public ITransporter Connect(int order, bool isGuarded = true)
    {
        var peer = new Peer(this, order, isGuarded);
        peers.Add(peer);
        return peer;
    }

    /// <summary>Advances the time by one step.</summary>
    public void Advance() => now++;

    void Send(Peer sender, byte[] bytes)
    {
        foreach (var receiver in peers)
            if (receiver != sender)
                SendReliably(receiver, sender.order, bytes);
    }

    void SendReliably(Peer receiver, int sender, byte[] bytes)
    {
        bool hasReceipt = false;
        for (int sentAt = now; !hasReceipt; sentAt += Math.Max(1, quality.resendAfter))
        {
            if (IsLost())
                continue;
            receiver.inbox.Add((sentAt + quality.delay + (int)(Draw() * (quality.jitter + 1)), sender, bytes));
            hasReceipt = !IsLost();
        }
    }

    bool IsLost() => Draw() < quality.loss;

    float Draw()
    {
        random ^= random << 13;
        random ^= random >> 17;
        random ^= random << 5;
        return (random >> 8) / (float)(1 << 24);
    }

    sealed class Peer(LocalLink link, int order, bool isGuarded) : ITransporter
    {
        public readonly List<(int arrival, int sender, byte[] bytes)> inbox = [];
        public readonly int order = order;

        public int sender { get; private set; }
        public bool isGuarded { get; } = isGuarded;

        public bool IsConnected() => true;

        public void Send(byte[] bytes) => link.Send(this, bytes);

        public void SendSystem(byte[] bytes) => link.Send(this, bytes);

        public byte[]? Receive()
        {
            int at = inbox.FindIndex(packet => packet.arrival <= link.now);
            if (at < 0)
                return null;
            var packet = inbox[at];
            inbox.RemoveAt(at);
            sender = packet.sender;
            return packet.bytes;
        }
    }
}
