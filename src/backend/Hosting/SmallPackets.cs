using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;

namespace Backend.Hosting;

/// <summary>
/// Some lines carry less than others, such as tunnels, and their routers don't say so: short words pass, and whatever fills a packet
/// is lost each time. So both sides only send what every line must carry.
/// </summary>
internal static class SmallPackets
{
    /// <summary>Bytes, of the 1280 that IPv6 asks of every line.</summary>
    const int MostContent = 1220;

    // As Linux numbers them. Elsewhere the system decides.
    const int Tcp = 6,
        LongestSegment = 2;

    /// <summary>Those who connect to the socket keep to it too.</summary>
    public static Socket Listen(EndPoint place)
    {
        var socket = SocketTransportOptions.CreateDefaultBoundListenSocket(place);
        if (OperatingSystem.IsLinux() && place is IPEndPoint { Address: var own } && !IPAddress.IsLoopback(own))
            socket.SetRawSocketOption(Tcp, LongestSegment, BitConverter.GetBytes(MostContent));
        return socket;
    }
}
