using Hollin;

namespace Trellic.Buffer;

/// <summary>The folder in which a buffer keeps its events, and the collector that gets them. Two are equal if folder and host are.</summary>
public sealed class TrellicBufferArgs : IEquatable<TrellicBufferArgs>
{
    readonly string token,
        secret;

    /// <exception cref="ArgumentException">The host is invalid, or the keys would be sent unencrypted.</exception>
    public TrellicBufferArgs(string? directory, string host, string token, string secret, bool secure)
    {
        Directory = directory;
        Host = host;
        this.token = token;
        this.secret = secret;
        // The host is also used as a folder name.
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

    /// <returns>False if the upload should be repeated, because the collector was busy, slow or unreachable. A final refusal counts as done.</returns>
    public async Task<bool> Upload(byte[] lines)
    {
        var answer = await Engine.current.http.Put(Uri.AbsoluteUri, lines, "text/plain", [("Trellic-Access-Token", token), ("Trellic-Access-Key", secret)]);
        return answer.status is >= 1 and < 500 and not (408 or 429);
    }

    public bool Equals(TrellicBufferArgs? other) => other != null && Directory == other.Directory && Host == other.Host;

    public override bool Equals(object? obj) => Equals(obj as TrellicBufferArgs);

    public override int GetHashCode() => HashCode.Combine(Directory, Host);
}
