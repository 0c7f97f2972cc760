using Loam.ECS.StatesHistory;

namespace Loam.ECS.Network;

/// <summary>Carries packets between peers. It may lose, double and reorder them unless it says otherwise.</summary>
public interface ITransporter
{
    bool IsConnected();
    void Send(byte[] bytes);

    /// <summary>For calls that need no history.</summary>
    void SendSystem(byte[] bytes);

    /// <summary>The next packet, or nothing when none is waiting.</summary>
    byte[]? Receive();
}

public interface ISerializer
{
    byte[] Serialize(in HistoryEvent historyEvent);
    HistoryEvent Deserialize(byte[] bytes);
}
