using System.Text;

namespace Hollin;

public enum HttpOutcome
{
    Success,

    /// <summary>Nobody answered: no network, wrong address, too slow.</summary>
    NoConnection,

    /// <summary>The server answered with a status outside 200 to 299.</summary>
    HttpError,
}

/// <param name="status">The server's status, -1 when there was no answer.</param>
/// <param name="error">The cause in words for the log; empty on success.</param>
public sealed record HttpAnswer(HttpOutcome outcome, int status, byte[] bytes, string error)
{
    string? decoded;

    public bool isSuccess => outcome == HttpOutcome.Success;

    /// <summary>The body read as UTF-8.</summary>
    public string text => decoded ??= Encoding.UTF8.GetString(bytes);
}
