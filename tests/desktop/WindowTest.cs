using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;

namespace Hollin.Desktop.Tests;

/// <summary>
/// One hidden window for all tests of the process, on a thread of its own: OpenGL answers only the thread that opened it.
/// </summary>
public static class WindowTest
{
    public static readonly int2 size = new(320, 180);
    static readonly BlockingCollection<Action<GameWindow>> work = [];
    static readonly Lazy<Thread> thread = new(Start);

    /// <summary>Runs the test on the window's thread with a fresh engine that draws into the window.</summary>
    public static void Run(Action<Engine> test) => Run((engine, _) => test(engine));

    /// <inheritdoc cref="Run(Action{Engine})"/>
    public static void Run(Action<Engine, GameWindow> test)
    {
        _ = thread.Value;
        Exception? failure = null;
        using var done = new ManualResetEventSlim();
        work.Add(window =>
        {
            try
            {
                test(Engine.current, window);
            }
            catch (Exception e)
            {
                failure = e;
            }
            Engine.current.scenes.DestroyAll();
            done.Set();
        });
        done.Wait();
        if (failure != null)
            ExceptionDispatchInfo.Throw(failure);
    }

    static Thread Start()
    {
        var started = new Thread(() =>
        {
            using var engine = new Engine();
            using var window = new GameWindow(engine, "Tests", size, isVisible: false, vsync: false);
            foreach (var action in work.GetConsumingEnumerable())
                action(window);
        });
        started.IsBackground = true;
        started.Start();
        return started;
    }
}
