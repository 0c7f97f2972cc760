namespace Cindermoor.Interop.Identity;

/// <summary>Why a call's session token was refused, as the status says it. The client's next step depends on it.</summary>
public static class SessionRefusal
{
    /// <summary>Another login may have taken its place, so the player decides.</summary>
    public const string Unknown = "There is no such session.";

    /// <summary>Nobody has taken its place: the client may log in again by itself.</summary>
    public const string Expired = "The session has expired.";

    /// <summary>The player is blocked. A new login tells him so.</summary>
    public const string Closed = "Whoever runs this server has closed the account.";
}
