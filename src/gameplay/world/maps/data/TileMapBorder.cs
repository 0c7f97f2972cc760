namespace Orrery.Gameplay;

/// <summary>The strips of tiles around a map. None is the map itself, Any all of it with its strips.</summary>
public enum TileMapBorder
{
    None,
    Top,
    Bottom,
    Left,
    Right,
    Any,
}
