namespace Backend.Referees;

/// <summary>
/// Plays a match again, so that nobody's word is needed to know how it went. The server doesn't know the rules of a battle; a
/// program that does answers for it.
/// </summary>
public interface IReferee : IAsyncDisposable
{
    /// <summary>How many matches it plays at once. More are never asked for.</summary>
    int Places { get; }

    /// <exception cref="RefereeException">It has failed, and may do so again with this match.</exception>
    Task<RefereeAnswer> PlayAsync(RefereeTask match, CancellationToken cancellation);

    /// <summary>By which games tell whether they can meet: only one of the same version sees a match as its players do. Empty when it doesn't know.</summary>
    /// <exception cref="RefereeException">It has failed.</exception>
    Task<string> FindVersionAsync();
}

public sealed class RefereeException(string message, Exception? cause = null) : Exception(message, cause);
