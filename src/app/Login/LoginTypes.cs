using Orrery.App;

namespace Orrery;

/// <summary>How a session was obtained. The numbers are not those of <see cref="AuthServiceAccountType"/>.</summary>
public enum LoginType
{
    None,
    Guest,
    Corvane,
    Apple,
}

/// <summary>A login that the login server has accepted; good for many sessions.</summary>
public readonly record struct LoginAuthToken(string token, LoginType type)
{
    // What is printed may be logged.
    public override string ToString() => $"{type} login";
}

/// <summary>The credential of every call.</summary>
public readonly record struct SessionToken(string? sessionToken, DateTimeOffset expirationTime)
{
    public bool isEmpty => string.IsNullOrEmpty(sessionToken);

    public override string ToString() => $"session until {expirationTime:u}";
}

/// <param name="result">Null when there was no answer, or one that makes no sense.</param>
/// <param name="statusCode">-1 when there was no answer.</param>
public readonly record struct Response<T>(T? result, long statusCode)
    where T : class;

/// <summary>The account has been deleted or locked.</summary>
public sealed class ForbiddenException() : TroubleException("The account may not log in.");

/// <summary>This server lets no more new players in from the same network for now.</summary>
public sealed class TooManyNewPlayersException() : TroubleException("Too many new players have come from here.");

/// <summary>Nobody can say now whether a login is good.</summary>
public sealed class LoginServerException() : TroubleException("The login server can't be reached.");
