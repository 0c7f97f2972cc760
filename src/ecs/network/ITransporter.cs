namespace Loam.ECS;

/// <summary>Transports packets between peers. Packets can be lost, duplicated and reordered unless the implementation rules it out.</summary>
public interface ITransporter
{
    bool IsConnected();
    void Send(byte[] bytes);

    /// <summary>Sends a call that isn't stored in the history.</summary>
    void SendSystem(byte[] bytes);

    /// <summary>The next packet, or null if there is none.</summary>
    byte[]? Receive();

    /// <summary>
    /// The sender of the last packet from <see cref="Receive"/>, as known by the connection and not as claimed by the packet: the peer's <see
    /// cref="NetworkModuleBase.GetRPCOrder"/>, or <see cref="NetworkModuleBase.SERVER"/>.
    /// </summary>
    int sender { get; }

    /// <summary>A server between the peers only lets calls through whose ticks are near its clock. Without one, the receiver checks this.</summary>
    bool isGuarded { get; }
}

public interface ISerializer
{
    byte[] Serialize(in HistoryEvent historyEvent);
    HistoryEvent Deserialize(byte[] bytes);
}
