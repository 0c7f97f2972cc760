namespace Orrery;

/// <summary>What the workshop has made. It lives as long as the program, whatever battles come and go; they only read it.</summary>
public static class EditedMaps
{
    public static readonly List<MapData> maps = [];
    public static readonly List<MapSpecialTrigger> packages = [];
}
