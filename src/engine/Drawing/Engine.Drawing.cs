namespace Hollin;

public sealed partial class Engine
{
    Drawing? drawingService;

    /// <summary>Set once, by the window, before anything is made with it.</summary>
    public IGpu gpu { get; set; } = new HeadlessGpu();

    public Drawing drawing => drawingService ??= new Drawing(this);
}
