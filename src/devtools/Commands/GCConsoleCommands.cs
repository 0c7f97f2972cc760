using Hollin;
using Hollin.Screens;
using Loam.ECS;

namespace Orrery.Console;

/// <summary>Frees unused memory.</summary>
public sealed class GCConsoleCommands : ConsoleModule
{
    // Objects freed in one round may have kept others alive until then.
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

    [ConsoleCommand("Watches the battle and the screens that are there now. Leave them, then ask Left.")]
    [QuickLink("GC/Watch")]
    public static string Watch()
    {
        object[] there = [.. ScreenStack.current.OpenScreens.Where(static screen => screen is not ConsoleScreen)];
        if (Worlds.currentWorld is { } world)
            there = [world, .. there];
        foreach (object one in there)
            WeakRef.Track(one, "watched on the console");
        return $"{there.Length} watched: {string.Join(", ", there.Select(static one => one.GetType().Name))}";
    }

    [ConsoleCommand("Lists what was watched and is still there.")]
    [QuickLink("GC/Left")]
    public static string Left() => $"{WeakRef.List()} of those watched are still there.";

    [ConsoleCommand]
    [QuickLink("GC/Stat")]
    public static string Stat() =>
        $"{GC.GetTotalMemory(forceFullCollection: false) >> 20} MiB in use, {GC.GetTotalPauseDuration().TotalMilliseconds:F0} ms of pauses since the start";
}
