namespace Orrery.Gameplay;

/// <summary>Each type has its own view and its own palette of tiles.</summary>
public enum PaletteType
{
    Palette1,
    Palette2,
    Palette3,
    Palette4,
    Palette5,
    Palette6,
}
