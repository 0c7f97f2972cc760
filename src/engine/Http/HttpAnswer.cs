using System.Text;

namespace Hollin;

public enum HttpOutcome
{
    Success,

    /// <summary>There was no response: no network, wrong address, or timeout.</summary>
    NoConnection,

    /// <summary>The server responded with a status outside of 200 to 299.</summary>
    HttpError,
}

/// <param name="status">The server's status, or -1 without a response.</param>
/// <param name="error">The cause for the log; empty on success.</param>
public sealed record HttpAnswer(HttpOutcome outcome, int status, byte[] bytes, string error)
{
    string? decoded;

    public bool isSuccess => outcome == HttpOutcome.Success;

    /// <summary>The body as UTF-8.</summary>
    public string text => decoded ??= Encoding.UTF8.GetString(bytes);
}
