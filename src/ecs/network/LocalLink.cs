namespace Loam.ECS;

/// <summary>How well a <see cref="LocalLink"/> carries packets. Times are in steps of the link.</summary>
public readonly record struct LinkQuality
{
    /// <summary>Shortest way of a packet.</summary>
    public int delay { get; init; }

    /// <summary>Up to so much more, anew for each packet, so that packets overtake each other.</summary>
    public int jitter { get; init; }

    /// <summary>Share of packets and receipts that are lost, 0 to less than 1. Lost packets are sent again until a receipt comes back, so some arrive
    /// twice.</summary>
    public float loss { get; init; }

    /// <summary>How long a sender waits for the receipt.</summary>
    public int resendAfter { get; init; }
}

/// <summary>Joins peers within the process. The same seed gives the same faults at the same steps.</summary>
public sealed class LocalLink(LinkQuality quality, uint seed)
{
    readonly List<Peer> peers = [];
    uint random = Math.Max(1, seed);
    int now;

    /// <summary>Joins a further peer; each sends to all others.</summary>
    /// <param name="order">Its number among the peers.</param>
    /// <param name="isGuarded">See <see cref="ITransporter.isGuarded"/>. This link itself checks nothing.</param>
    public ITransporter Connect(int order, bool isGuarded = true)
    {
        var peer = new Peer(this, order, isGuarded);
        peers.Add(peer);
        return peer;
    }

    /// <summary>Lets time pass.</summary>
    public void Advance() => now++;

    void Send(Peer sender, byte[] bytes)
    {
        foreach (var receiver in peers)
            if (receiver != sender)
                SendUntilReceipt(receiver, sender.order, bytes);
    }

    void SendUntilReceipt(Peer receiver, int sender, byte[] bytes)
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
