using Orrery;

namespace Client;

/// <summary>A server that others run: whoever has its address may pass it on.</summary>
sealed class GivenServer(Uri address) : IServerDoor
{
    public Uri address { get; } = address;

    public Uri addressHere => address;

    public void Open() { }
}
