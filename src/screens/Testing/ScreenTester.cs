using System.Text;

namespace Hollin.Screens.Testing;

/// <summary>
/// Uses the interface like a player, but without a window: opens screens, presses, drags, types, lets time pass and reads what is shown. Creates an engine
/// unless one is running.
/// </summary>
public sealed class ScreenTester : IDisposable
{
    const float frame = 1 / 60f;

    readonly Engine? ownEngine;

    /// <param name="size">The window's size in pixels.</param>
    public ScreenTester(int2? size = null)
    {
        Engine = Engine.isRunning ? Engine.current : ownEngine = new Engine();
        if (Engine.gpu is HeadlessGpu gpu)
            gpu.screenSize = size ?? new int2(1920, 1080);
        Screens = new ScreenStack(Engine);
    }

    public Engine Engine { get; }
    public ScreenStack Screens { get; }

    /// <summary>Opens a screen and waits until it is fully shown.</summary>
    public T Open<T>(Action<T>? init = null)
        where T : Screen, new()
    {
        var screen = Screens.Show(init);
        RunUntil(() => screen.State == PartState.Shown);
        return screen;
    }

    /// <summary>Opens a screen that contains these parts.</summary>
    public Screen Open(params Part[] parts)
    {
        var screen = new BareScreen { Children = parts };
        Screens.Show(screen, immediately: true);
        Frame();
        return screen;
    }

    public void Frame() => Engine.RunFrame(frame);

    public void Run(float seconds)
    {
        for (float left = seconds; left > 0.0001f; left -= frame)
            Engine.RunFrame(math.min(frame, left));
    }

    /// <summary>
    /// Runs frames until the condition is true. Fails after ten seconds of game time, which pass in a moment. Real time counts too, since the condition may
    /// depend on another thread.
    /// </summary>
    public void RunUntil(Func<bool> condition, string what = "The expected state")
    {
        const int seconds = 10;
        long start = Environment.TickCount64;
        for (int i = 0; i < seconds / frame || Environment.TickCount64 - start < seconds * 1000; i++)
        {
            if (condition())
                return;
            Frame();
            if (i >= seconds / frame)
                Engine.frame.WaitForNextFrame(TimeSpan.FromMilliseconds(1));
        }
        throw new TimeoutException($"{what} has not come within {seconds} seconds. On the screen:\n{Describe()}");
    }

    /// <summary>The topmost visible part of this type, optionally with this text. Fails if there is none.</summary>
    public T Find<T>(string? text = null)
        where T : Part =>
        TryFind<T>(text)
        ?? throw new InvalidOperationException($"There is no {typeof(T).Name}{(text == null ? "" : $" \"{text}\"")}. On the screen:\n{Describe()}");

    public T? TryFind<T>(string? text = null)
        where T : Part =>
        Screens.OpenScreens.Reverse().SelectMany(s => s.FindAll<T>()).FirstOrDefault(p => IsVisible(p) && (text == null || TextOf(p).Contains(text)));

    /// <summary>Whether a visible label contains this text.</summary>
    public bool Sees(string text) => TryFind<Label>(text) != null;

    /// <summary>Presses the control with this text.</summary>
    public void Press(string text) => Press(Find<Control>(text));

    /// <summary>Clicks the middle of the part when its screen is fully shown. Fails if something else would receive the click.</summary>
    public void Press(Part part)
    {
        do Frame();
        while (part.Screen is { State: PartState.Showing } || Screens.IsTooEarlyFor(part));
        var at = part.ScreenBounds.center;
        var hit = Screens.PartAt(at);
        if (hit == null || !hit.IsIn(part))
            throw new InvalidOperationException($"A click on {part} at {at} lands on {(hit == null ? "nothing" : $"{hit} of {hit.Screen}")}.");
        Click(at);
    }

    /// <summary>Clicks at a position in units.</summary>
    public void Click(float2 at)
    {
        PointTo(at);
        Engine.input.FeedMouseButton(0, true);
        Frame();
        Engine.input.FeedMouseButton(0, false);
        Frame();
    }

    public void PointTo(float2 at)
    {
        Engine.input.FeedMouse(at * Screens.PixelsPerUnit);
        Frame();
    }

    /// <summary>Drags the part by this distance in units, over a fifth of a second.</summary>
    /// <param name="isInterrupted">Another program takes the focus before the player lets go.</param>
    public void Drag(Part part, float2 by, bool isInterrupted = false) => Drag(part.ScreenBounds.center, by, isInterrupted);

    /// <inheritdoc cref="Drag(Part, float2, bool)"/>
    public void Drag(float2 from, float2 by, bool isInterrupted = false)
    {
        const int steps = 12;
        PointTo(from);
        Engine.input.FeedMouseButton(0, true);
        Frame();
        for (int i = 1; i <= steps; i++)
            PointTo(from + by * (i / (float)steps));
        if (isInterrupted)
            Engine.input.ReleaseAll();
        else
            Engine.input.FeedMouseButton(0, false);
        Frame();
    }

    public void Wheel(Part part, float steps)
    {
        PointTo(part.ScreenBounds.center);
        Engine.input.FeedWheel(new float2(0, steps));
        Frame();
    }

    public void Type(string text)
    {
        Engine.input.FeedText(text);
        Frame();
    }

    /// <summary>Presses the last key while the others are held.</summary>
    public void PressKeys(params Key[] keys)
    {
        foreach (var key in keys)
            Engine.input.FeedKey(key, true);
        Frame();
        foreach (var key in keys)
            Engine.input.FeedKey(key, false);
        Frame();
    }

    /// <summary>Lists everything that is shown, indented.</summary>
    public string Describe()
    {
        var text = new StringBuilder();
        foreach (var screen in Screens.OpenScreens)
            Describe(text, screen, 0);
        return text.ToString();
    }

    public void Dispose()
    {
        Screens.Dispose();
        ownEngine?.Dispose();
    }

    static void Describe(StringBuilder text, Part part, int depth)
    {
        if (!part.IsOnScreen)
            return;
        text.Append(' ', depth * 2).Append(part).Append(' ').Append(part.Bounds).AppendLine(part is Control { IsUsable: false } ? " off" : "");
        foreach (var child in part.Children)
            Describe(text, child, depth + 1);
    }

    static bool IsVisible(Part part) => part.IsOnScreen && part.State != PartState.Hiding && part.Opacity > 0;

    static string TextOf(Part part) =>
        part switch
        {
            TextInput input => input.Text,
            _ => string.Join(' ', part.FindAll<Label>().Where(static l => l.IsOnScreen).Select(static l => l.Shown)),
        };

    sealed class BareScreen : Screen;
}
