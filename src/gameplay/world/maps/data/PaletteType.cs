namespace Orrery.Map;

public enum PaletteType { Palette1, Palette2, Palette3, Palette4, Palette5, Palette6 }
