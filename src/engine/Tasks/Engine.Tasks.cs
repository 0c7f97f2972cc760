using R3;

namespace Hollin;

public sealed partial class Engine
{
    (TimeProvider time, FrameProvider frames, Action<Exception> failures) observablesBefore;
    ObservableFrames observableFrames = null!;

    /// <summary>Real time since the start, which advances with the frames. Tests advance it by hand. The default for observables.</summary>
    public FrameClock clock { get; private set; } = null!;

    /// <summary>Like <see cref="clock"/>, but follows the game's speed and pauses.</summary>
    public FrameClock scaledClock { get; private set; } = null!;

    void StartTasks()
    {
        clock = new FrameClock(time, isScaled: false);
        scaledClock = new FrameClock(time, isScaled: true);
        observableFrames = new ObservableFrames(time);
        observablesBefore = (ObservableSystem.DefaultTimeProvider, ObservableSystem.DefaultFrameProvider, ObservableSystem.GetUnhandledExceptionHandler());
        ObservableSystem.DefaultTimeProvider = clock;
        ObservableSystem.DefaultFrameProvider = observableFrames;
        ObservableSystem.RegisterUnhandledExceptionHandler(static e => Log.Exception(e));
        TaskScheduler.UnobservedTaskException += LogUnobserved;
    }

    void RunTasks()
    {
        clock.Run();
        scaledClock.Run();
        observableFrames.Run();
        frame.RunPosted();
    }

    void StopTasks()
    {
        (ObservableSystem.DefaultTimeProvider, ObservableSystem.DefaultFrameProvider, var failures) = observablesBefore;
        ObservableSystem.RegisterUnhandledExceptionHandler(failures);
        TaskScheduler.UnobservedTaskException -= LogUnobserved;
        frame.Dispose();
    }

    // Logs exceptions of tasks that nobody has awaited.
    static void LogUnobserved(object? sender, UnobservedTaskExceptionEventArgs e)
    {
        e.SetObserved();
        Log.Exception(e.Exception.GetBaseException());
    }
}
