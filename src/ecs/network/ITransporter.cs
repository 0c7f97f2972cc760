namespace Loam.ECS;

/// <summary>Carries packets between peers. It may lose, double and reorder them unless it says otherwise.</summary>
public interface ITransporter
{
    bool IsConnected();
    void Send(byte[] bytes);

    /// <summary>For calls that need no history.</summary>
    void SendSystem(byte[] bytes);

    /// <summary>The next packet, or null when none is waiting.</summary>
    byte[]? Receive();

    /// <summary>
    /// Whose packet <see cref="Receive"/> gave last, by what the link knows and not by what the packet says: the peer's
    /// <see cref="NetworkModuleBase.GetRPCOrder"/>, or <see cref="NetworkModuleBase.SERVER"/>.
    /// </summary>
    int sender { get; }

    /// <summary>A server in between lets only calls for ticks near its clock through. Where there is none, the receiver does it.</summary>
    bool isGuarded { get; }
}

public interface ISerializer
{
    byte[] Serialize(in HistoryEvent historyEvent);
    HistoryEvent Deserialize(byte[] bytes);
}
