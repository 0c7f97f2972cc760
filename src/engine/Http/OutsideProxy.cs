using System.Net;

namespace Hollin;

/// <summary>Uses the system's proxy, except for addresses that only this machine's own network can reach.</summary>
public sealed class OutsideProxy : IWebProxy
{
    public ICredentials? Credentials
    {
        get => HttpClient.DefaultProxy.Credentials;
        set => HttpClient.DefaultProxy.Credentials = value;
    }

    public Uri? GetProxy(Uri destination) => IsBypassed(destination) ? null : HttpClient.DefaultProxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => IsLocal(host) || HttpClient.DefaultProxy.IsBypassed(host);

    /// <summary>Whether the address is on this machine, in its network or in a private one between players. Names aren't looked up.</summary>
    public static bool IsLocal(Uri address)
    {
        if (IPAddress.TryParse(address.DnsSafeHost, out var ip))
            return IPAddress.IsLoopback(ip)
                || ip.IsIPv6LinkLocal
                || ip.IsIPv6UniqueLocal
                || ip.GetAddressBytes() is [10, _, _, _] or [172, >= 16 and < 32, _, _] or [192, 168, _, _] or [169, 254, _, _] or [100, >= 64 and < 128, _, _];
        // Only the local network knows names without a dot, and those that machines give themselves.
        return !address.Host.Contains('.') || address.Host.EndsWith(".local", StringComparison.OrdinalIgnoreCase);
    }
}
