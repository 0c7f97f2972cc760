namespace Hollin;

public sealed partial class Engine
{
    /// <summary>Fonts, icons and surfaces to paint on. The window sets the real one; without it texts still have sizes.</summary>
    public IPainting painting { get; set; } = new HeadlessPainting();
}
