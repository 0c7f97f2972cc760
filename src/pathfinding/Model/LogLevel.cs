namespace Loam.ECS.Pathfinding;

[Flags]
public enum LogLevel
{
    None = 0,
    Path = 1,
    PathMods = 2,
    GraphBuild = 4,
    Full = -1,
}

public enum BuildingState : byte
{
    NotBuilt = 0,
    Building = 1,
    Built = 2,
}

public static class Logger
{
    public static void Log(string text) => Hollin.Log.Info(text);
}
