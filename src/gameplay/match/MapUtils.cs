namespace Orrery.Gameplay;

public static class MapUtils
{
    /// <summary>The map that matchmaking shall look for; only developer builds heed it.</summary>
    public static int? GetCustomMapId()
#if DEBUG
        => CustomMapDebugLocalData.GetMapId();
#else
        => null;
#endif
}
