using System.Net.Security;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Hollin;

/// <summary>
/// Servers with self-signed certificates, identified by their fingerprints. Such a server must present exactly this certificate. All others are checked by
/// the system. Any thread.
/// </summary>
public sealed class PinnedCertificates
{
    readonly Dictionary<string, string> fingerprints = new(StringComparer.OrdinalIgnoreCase);
    readonly HashSet<string> rejectedHosts = new(StringComparer.OrdinalIgnoreCase);

    /// <param name="host">Name or IP address without port.</param>
    /// <param name="fingerprint">SHA-256 in hexadecimal.</param>
    public void Add(string host, string fingerprint)
    {
        lock (fingerprints)
            fingerprints[RemoveBrackets(host)] = fingerprint;
    }

    /// <summary>A server has responded at this address with a different certificate than expected, or one that the system doesn't trust.</summary>
    public bool IsRejected(string host)
    {
        lock (fingerprints)
            return rejectedHosts.Contains(RemoveBrackets(host));
    }

    /// <summary>Callback for the options of an encrypted connection.</summary>
    public bool Accept(object connection, X509Certificate? certificate, X509Chain? chain, SslPolicyErrors errors)
    {
        if (connection is not SslStream { TargetHostName: var name })
            return errors == SslPolicyErrors.None;
        string host = RemoveBrackets(name);
        lock (fingerprints)
        {
            bool isRight = fingerprints.TryGetValue(host, out string? fingerprint)
                ? string.Equals(certificate?.GetCertHashString(HashAlgorithmName.SHA256), fingerprint, StringComparison.OrdinalIgnoreCase)
                : errors == SslPolicyErrors.None;
            if (isRight)
                rejectedHosts.Remove(host);
            else
                rejectedHosts.Add(host);
            return isRight;
        }
    }

    // URLs put IPv6 addresses in brackets, connections don't.
    static string RemoveBrackets(string host) => host.Trim('[', ']');
}
