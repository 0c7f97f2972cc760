using Hollin;

namespace Trellic.Buffer;

/// <summary>Where a buffer keeps its events and where it sends them. Folder and host alone tell two of them apart.</summary>
public sealed class TrellicBufferArgs : IEquatable<TrellicBufferArgs>
{
    readonly string token,
        secret;

    /// <exception cref="ArgumentException">The host is none, or the keys would travel in the clear.</exception>
    public TrellicBufferArgs(string? directory, string host, string token, string secret, bool secure)
    {
        Directory = directory;
        Host = host;
        this.token = token;
        this.secret = secret;
        // It also names a folder.
        if (
            host.Length == 0
            || !host.All(static c => char.IsAsciiLetterOrDigit(c) || c is '.' or '-' or ':')
            || host.Contains("..", StringComparison.Ordinal)
            || !System.Uri.TryCreate($"{(secure ? "https" : "http")}://{host}/", UriKind.Absolute, out var uri)
        )
            throw new ArgumentException($"\"{host}\" is no host's name.", nameof(host));
        if (!secure && !uri.IsLoopback)
            throw new ArgumentException("Without https events may only go to a collector on this machine.", nameof(secure));
        Uri = uri;
    }

    public string? Directory { get; }
    public string Host { get; }
    public Uri Uri { get; }
    public string FolderName => Host.Replace(':', '_');

    /// <returns>Whether the collector has dealt with it: refused for good counts too. It is asked again when it was busy, slow or away.</returns>
    public async Task<bool> Upload(byte[] lines)
    {
        var answer = await Engine.current.http.Put(Uri.AbsoluteUri, lines, "text/plain", [("Trellic-Access-Token", token), ("Trellic-Access-Key", secret)]);
        return answer.status is >= 1 and < 500 and not (408 or 429);
    }

    public bool Equals(TrellicBufferArgs? other) => other != null && Directory == other.Directory && Host == other.Host;

    public override bool Equals(object? obj) => Equals(obj as TrellicBufferArgs);

    public override int GetHashCode() => HashCode.Combine(Directory, Host);
}
