using Raylib_cs;

namespace Hollin.Desktop;

/// <summary>The program's window with its OpenGL context. One in a process; belongs to the thread that opened it.</summary>
public sealed partial class GameWindow : IDisposable
{
    readonly OpenGlGpu gpu = new();
    readonly Engine engine;

    /// <summary>Opens the window and hands its GPU to the engine.</summary>
    /// <param name="isVisible">False for tests and benchmarks, which only read pictures back.</param>
    public GameWindow(Engine engine, string title, int2 size, bool isVisible = true, bool vsync = true)
    {
        this.engine = engine;
        GraphicsLog.Connect();
        var flags = ConfigFlags.ResizableWindow | ConfigFlags.HighDpiWindow;
        if (!isVisible)
            flags |= ConfigFlags.HiddenWindow;
        if (vsync)
            flags |= ConfigFlags.VSyncHint;
        Raylib.SetConfigFlags(flags);
        Raylib.InitWindow(size.x, size.y, title);
        if (!Raylib.IsWindowReady())
            throw new InvalidOperationException($"No window with OpenGL 3.3 could be opened. {GraphicsLog.Take()}");
        Raylib.SetExitKey(KeyboardKey.Null);
        gpu.Resize(pixelSize);
        engine.gpu = gpu;
    }

    /// <summary>The picture in real pixels, which may be more than the window's units on a dense screen.</summary>
    public static int2 pixelSize => new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());

    public void Dispose()
    {
        if (engine.gpu == gpu)
            engine.gpu = new HeadlessGpu();
        gpu.Close();
        Raylib.CloseWindow();
    }
}
