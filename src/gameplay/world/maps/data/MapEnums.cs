namespace Orrery.Gameplay;

/// <summary>Each has a view and a palette of tiles of its own.</summary>
public enum PaletteType
{
    Palette1,
    Palette2,
    Palette3,
    Palette4,
    Palette5,
    Palette6,
}

/// <summary>Back is the ground, Main what blocks the way, Front what stands on it.</summary>
public enum TileMapLayer
{
    Back,
    Main,
    Front,
}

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
