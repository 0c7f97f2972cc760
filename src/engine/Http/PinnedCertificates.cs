using System.Net.Security;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Hollin;

/// <summary>
/// Servers that nobody vouches for, known by their certificates' fingerprints. Such a server must show exactly that one; all
/// others must convince the system. Any thread.
/// </summary>
public sealed class PinnedCertificates
{
    readonly Dictionary<string, string> fingerprints = new(StringComparer.OrdinalIgnoreCase);
    readonly HashSet<string> strangers = new(StringComparer.OrdinalIgnoreCase);

    /// <param name="host">Name or number, without port.</param>
    /// <param name="fingerprint">SHA-256 in hexadecimal digits.</param>
    public void Add(string host, string fingerprint)
    {
        lock (fingerprints)
            fingerprints[Plain(host)] = fingerprint;
    }

    /// <summary>Somebody answers there, but not with the certificate that was promised.</summary>
    public bool IsStranger(string host)
    {
        lock (fingerprints)
            return strangers.Contains(Plain(host));
    }

    /// <summary>For the options of an encrypted connection.</summary>
    public bool Accept(object connection, X509Certificate? certificate, X509Chain? chain, SslPolicyErrors errors)
    {
        lock (fingerprints)
        {
            if (connection is not SslStream { TargetHostName: var host } || !fingerprints.TryGetValue(host = Plain(host), out string? fingerprint))
                return errors == SslPolicyErrors.None;
            bool isRight = string.Equals(certificate?.GetCertHashString(HashAlgorithmName.SHA256), fingerprint, StringComparison.OrdinalIgnoreCase);
            if (isRight)
                strangers.Remove(host);
            else
                strangers.Add(host);
            return isRight;
        }
    }

    // Addresses put the numbers of the newer kind into brackets, connections don't.
    static string Plain(string host) => host.Trim('[', ']');
}
