namespace Cindermoor.Interop.Identity;

/// <summary>The status details of calls whose session token is refused. The client's next step depends on them.</summary>
public static class SessionRefusal
{
    /// <summary>Another login may have replaced the session, so the client asks the player.</summary>
    public const string Unknown = "There is no such session.";

    /// <summary>No other login has replaced the session, so the client logs in again by itself.</summary>
    public const string Expired = "The session has expired.";

    /// <summary>The player is blocked. The next login shows the reason.</summary>
    public const string Closed = "Whoever runs this server has closed the account.";
}
