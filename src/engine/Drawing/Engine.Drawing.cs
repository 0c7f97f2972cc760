namespace Hollin;

public sealed partial class Engine
{
    Drawing? drawingService;

    /// <summary>Set once by the window, before any resource is created.</summary>
    public IGpu gpu { get; set; } = new HeadlessGpu();

    public Drawing drawing => drawingService ??= new Drawing(this);
}
