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
