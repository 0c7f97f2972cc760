using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Testing;

/// <summary>Delivers packets as the server or as another player.</summary>
sealed class TestTransporter : ITransporter
{
    readonly Queue<(int sender, byte[] bytes)> packets = [];

    public int sender { get; private set; }
    public bool isGuarded => sender == Loam.ECS.NetworkModuleBase.SERVER;

    public void Deliver(int sender, HistoryEvent call) => packets.Enqueue((sender, new LoamPackSerializer().Serialize(call)));

    public bool IsConnected() => true;

    public void Send(byte[] bytes) { }

    public void SendSystem(byte[] bytes) { }

    public byte[]? Receive()
    {
        if (!packets.TryDequeue(out var packet))
            return null;
        sender = packet.sender;
        return packet.bytes;
    }
}
