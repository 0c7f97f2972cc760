namespace Hollin;

public sealed partial class Engine
{
    /// <summary>Fonts, icons and paint surfaces. Set by the window. Without one, texts can still be measured.</summary>
    public IPainting painting { get; set; } = new HeadlessPainting();
}
