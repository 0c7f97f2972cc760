using Hollin;
using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Frees memory by hand.</summary>
public sealed class GCConsoleCommands : ConsoleModule
{
    // What is freed in one round may hold what the next one frees.
    const int rounds = 4;

    public override string Alias => "gc";
    public override string Help => "Methods of the runtime's garbage collector";

    [ConsoleCommand]
    [QuickLink("GC/Collect")]
    public static void Collect()
    {
        Engine.current.assets.FreeUnused();
        for (int i = 0; i < rounds; i++)
        {
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            GC.WaitForPendingFinalizers();
        }
    }

    [ConsoleCommand]
    [QuickLink("GC/Stat")]
    public static string Stat() =>
        $"{GC.GetTotalMemory(forceFullCollection: false) >> 20} MiB in use, {GC.GetTotalPauseDuration().TotalMilliseconds:F0} ms of pauses since the start";
}
