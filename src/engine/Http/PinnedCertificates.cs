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

    /// <param name="host">Name or number, without port.</param>
    /// <param name="fingerprint">SHA-256 in hexadecimal digits.</param>
    public void Add(string host, string fingerprint)
    {
        lock (fingerprints)
            fingerprints[host] = fingerprint;
    }

    /// <summary>For the options of an encrypted connection.</summary>
    public bool Accept(object connection, X509Certificate? certificate, X509Chain? chain, SslPolicyErrors errors)
    {
        string? fingerprint;
        lock (fingerprints)
            fingerprint = connection is SslStream stream ? fingerprints.GetValueOrDefault(stream.TargetHostName) : null;
        return fingerprint == null
            ? errors == SslPolicyErrors.None
            : string.Equals(certificate?.GetCertHashString(HashAlgorithmName.SHA256), fingerprint, StringComparison.OrdinalIgnoreCase);
    }
}
