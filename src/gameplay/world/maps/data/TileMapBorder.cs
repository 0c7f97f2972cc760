namespace Orrery.Gameplay;

/// <summary>The borders of tiles around a map. None is the map itself, and Any is the map with all its borders.</summary>
public enum TileMapBorder
{
    None,
    Top,
    Bottom,
    Left,
    Right,
    Any,
}
