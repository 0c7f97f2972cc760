using System.Diagnostics;
using Raylib_cs;

namespace Hollin.Desktop;

/// <summary>The program's window with its OpenGL context. One in a process; belongs to the thread that opened it.</summary>
public sealed class GameWindow : IDisposable
{
    // Nobody sees the frames of a minimised window, but the game behind them goes on.
    const double minimisedFrameSeconds = 0.1;

    const int usualFrameRate = 60;

    // So long after the last thing that moved or was touched, frames come only when something may breathe or twinkle.
    const double secondsToCalm = 0.5;

    // What comes from outside, such as an invitation, waits no longer.
    const double calmFrameSeconds = 0.1;

    // Beside another program. The window looks up for whoever comes back several times meanwhile.
    const double aloneFrameSeconds = 0.25,
        aloneLookSeconds = 0.05;

    // Graphics cards draw no picture that is much larger.
    const int largestBlindSize = 8192;

    // Other windows may have passed over this one, where nobody keeps what lay below them.
    const double secondsToRepeat = 1;

    // What breathes on a screen at rest moves so often; less where the player looks elsewhere.
    const float calmStep = 0.1f,
        calmStepWithoutFocus = 1f;

    // Compiling alone frees 50 MB in the first half hour, which the C library would keep.
    const double secondsToGiveBack = 120;

    readonly OpenGlGpu gpu = new(isSoftware: !hasGraphicsCard);
    readonly WindowInput input;
    readonly Engine engine;
    readonly Stopwatch clock = Stopwatch.StartNew();
    double lastFrame,
        lastShown,
        lastGivenBack,
        lastMoved;
    bool hasInput;

    /// <summary>Opens the window and hands its GPU to the engine.</summary>
    /// <param name="isVisible">False for tests and benchmarks, which only read pictures back.</param>
    public GameWindow(Engine engine, string title, int2 size, bool isVisible = true, bool vsync = true)
    {
        this.engine = engine;
        ProcessMemory.KeepLargeBlocksApart();
        input = new WindowInput(engine.input);
        GraphicsLog.Connect();
        var flags = ConfigFlags.ResizableWindow | ConfigFlags.HighDpiWindow;
        if (!isVisible)
            flags |= ConfigFlags.HiddenWindow;
        if (vsync)
            flags |= ConfigFlags.VSyncHint;
        if (hasGraphicsCard)
            flags |= ConfigFlags.Msaa4xHint;
        Raylib.SetConfigFlags(flags);
        GraphicsLog.isOpeningWindow = true;
        // The screen's size is known once there is a window. One without a size takes it.
        if (Math.Max(size.x, size.y) > largestBlindSize)
            size = int2.zero;
        Raylib.InitWindow(size.x, size.y, title);
        GraphicsLog.isOpeningWindow = false;
        if (isVisible && WindowHost.FitToScreen(size) is var fitting && fitting != size)
            Raylib.SetWindowSize(fitting.x, fitting.y);
        Raylib.SetExitKey(KeyboardKey.Null);
        if (isVisible)
            Raylib.SetWindowMinSize(640, 360);
        gpu.Resize(pixelSize);
        engine.gpu = gpu;
        engine.painting = new SkiaPainting();
        engine.host = new WindowHost();
        engine.program.graphicsMemory = GraphicsMemory.FindMegabytes();
        lastFrame = clock.Elapsed.TotalSeconds;
    }

    /// <summary>
    /// Runs when the display is gone, in the middle of a frame. The program ends after it: there is no window to come back to.
    /// </summary>
    public static void ExpectDisplayEnd(Action farewell) => DisplayEnd.Expect(farewell);

    /// <summary>The player closed the window, or the game ended itself.</summary>
    public bool isClosing => engine.isQuitting || Raylib.WindowShouldClose();

    /// <summary>How many pictures it has shown since it was opened.</summary>
    public int picturesShown { get; private set; }

    /// <summary>The window's picture in the task bar.</summary>
    public static unsafe void SetIcon(Picture picture)
    {
        fixed (byte* pixels = picture.Pixels)
            Raylib.SetWindowIcon(
                new Image
                {
                    Data = pixels,
                    Width = picture.Width,
                    Height = picture.Height,
                    Mipmaps = 1,
                    Format = PixelFormat.UncompressedR8G8B8A8,
                }
            );
    }

    /// <summary>Brings it before all others, and gives it the keyboard.</summary>
    public static void TakeFocus() => Raylib.SetWindowFocused();

    /// <summary>For the player it is closed, while the game still has something to finish.</summary>
    public static void Hide() => Raylib.SetWindowState(ConfigFlags.HiddenWindow);

    /// <summary>
    /// One frame: input, the engine's work, and the picture if it is another one than before. Waits so that no more frames are
    /// made than wanted.
    /// </summary>
    /// <param name="drawn">Runs between the last drawing and the moment at which the picture is shown; all of it is drawn then.</param>
    public void RunFrame(Action? drawn = null)
    {
        if (!hasInput)
            TakeInput();
        hasInput = false;
        bool isResized = gpu.screenSize != pixelSize,
            isTouched = isResized || engine.input.hasNews || engine.input.isAnythingHeld;
        gpu.Resize(pixelSize);
        if (engine.input.WentDown(Key.F11))
            engine.host.isFullscreen = !engine.host.isFullscreen;
        double now = clock.Elapsed.TotalSeconds;
        float delta = (float)(now - lastFrame);
        lastFrame = now;
        engine.time.utcNow = DateTimeOffset.UtcNow.AddSeconds(-delta);
        if (engine.hasFocus.Value != Raylib.IsWindowFocused())
            engine.hasFocus.Value = !engine.hasFocus.Value;
        engine.time.calmStep =
            engine.drawing.isSceneLive ? 0f
            : engine.hasFocus.Value ? calmStep
            : calmStepWithoutFocus;
        bool repeats = now - lastShown > secondsToRepeat;
        engine.drawing.kept =
            drawn != null || isResized ? KeptPicture.None
            : gpu.isSoftware ? KeptPicture.Whole
            : repeats ? KeptPicture.None
            : KeptPicture.OnScreen;
        engine.RunFrame(delta);
        drawn?.Invoke();
        if (repeats || engine.drawing.hasNewPicture)
            Show(now);
        if (!engine.drawing.isSceneLive && now - lastGivenBack > secondsToGiveBack)
        {
            lastGivenBack = now;
            ProcessMemory.GiveBack().Forget();
        }
        // What breathes changes the picture in calm frames only.
        if (isTouched || engine.drawing.isSceneLive || (engine.drawing.hasNewPicture && engine.time.calmDelta == 0f))
            lastMoved = now;
        WaitFor(now);
    }

    public void Dispose()
    {
        // What still waits may draw when it goes on: it ends as long as there is something to draw into.
        engine.frame.Dispose();
        engine.gpu = new HeadlessGpu();
        (engine.host as IDisposable)?.Dispose();
        engine.host = new HeadlessHost();
        input.Dispose();
        gpu.Close();
        Raylib.CloseWindow();
    }

    // Smooth edges would cost the software renderer half of its frames.
    static bool hasGraphicsCard => !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri");

    // Real pixels, which may be more than the window's units on a dense screen.
    static int2 pixelSize => new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());

    void Show(double now)
    {
        Raylib.SwapScreenBuffer();
        picturesShown++;
        lastShown = now;
    }

    void WaitFor(double frameStart)
    {
        // The screen sets the pace only of what it is shown.
        int rate = engine.time.targetFrameRate == 0 && !engine.drawing.hasNewPicture ? usualFrameRate : engine.time.targetFrameRate;
        double wanted = rate > 0 ? 1.0 / rate : 0.0;
        if (Raylib.IsWindowMinimized())
            wanted = minimisedFrameSeconds;
        Rest(frameStart + wanted);
        // After a new picture comes one more frame: it tells whether something has begun to move.
        if (frameStart - lastMoved < secondsToCalm || engine.drawing.hasNewPicture)
            return;
        double end = frameStart + Math.Clamp(engine.time.untilCalm, wanted, engine.hasFocus.Value ? calmFrameSeconds : aloneFrameSeconds),
            look = engine.hasFocus.Value ? 1.0 / usualFrameRate : aloneLookSeconds;
        for (double next = frameStart + wanted; !hasInput && next < end; )
        {
            next = Math.Min(next + look, end);
            Rest(next);
            TakeInput();
            hasInput = engine.input.hasNews || gpu.screenSize != pixelSize || Raylib.WindowShouldClose() || engine.hasFocus.Value != Raylib.IsWindowFocused();
        }
    }

    void Rest(double until)
    {
        double rest = until - clock.Elapsed.TotalSeconds;
        if (rest > 0.0)
            engine.frame.Rest(TimeSpan.FromSeconds(rest));
    }

    void TakeInput()
    {
        Raylib.PollInputEvents();
        input.Feed();
    }
}
