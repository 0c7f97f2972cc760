using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

/// <summary>The session token is the credential of every call to the game's services.</summary>
public sealed class StartSessionResponseV2
{
    [JsonPropertyName("sessionToken")]
    public string? SessionToken { get; set; }

    [JsonPropertyName("expirationTime")]
    public DateTimeOffset ExpirationTime { get; set; }

    /// <summary>True if no session was started, because the player is in a battle on another machine and would lose it.</summary>
    [JsonPropertyName("fightsElsewhere")]
    public bool FightsElsewhere { get; set; }

    public StartSessionResponseV2() { }

    public StartSessionResponseV2(string? sessionToken, DateTimeOffset expirationTime)
    {
        SessionToken = sessionToken;
        ExpirationTime = expirationTime;
    }
}
