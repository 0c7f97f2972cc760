using Hollin;

namespace Orrery.Workshop;

/// <summary>What the workshop reads from <c>content/</c>.</summary>
public static class WorkshopFiles
{
    /// <summary>Once for an engine, before the workshop opens.</summary>
    public static void Register(Assets assets) => assets.types.AddFolder<MapGenerator>("workshop/generators");
}
