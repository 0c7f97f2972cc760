using Cindermoor.Interop;

namespace Orrery;

/// <summary>Who else is on the server while an opponent is looked for.</summary>
public static class SearchNews
{
    /// <summary>The server's last word; null when no search goes on.</summary>
    public static MatchmakeResponse? current { get; internal set; }
}
