using System.Security.Cryptography;
using System.Text;

namespace Cindermoor.Interop.Identity;

/// <summary>
/// What opens a guest's account. Each server is told another secret, made from the device's, so that nobody who runs one can
/// log in with it elsewhere.
/// </summary>
public static class GuestAccount
{
    /// <summary>Names a server by what no other one can show: its certificate's fingerprint if the address has it, else the address.</summary>
    public static string NameOf(Uri server) =>
        server.Fragment.Length > 1 ? server.Fragment[1..].ToUpperInvariant()
        : server.IsLoopback ? $"this machine:{server.Port}"
        : server.GetLeftPart(UriPartial.Authority);

    /// <summary>As servers keep what opens an account: a stolen database shall open none.</summary>
    public static string KeyOf(string account) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(account)));

    /// <param name="deviceKey">The key of the device's id. A server that was once told the id itself has kept that.</param>
    /// <param name="server">Its name.</param>
    public static string SecretFor(string deviceKey, string server) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(deviceKey), Encoding.UTF8.GetBytes(server)));
}
