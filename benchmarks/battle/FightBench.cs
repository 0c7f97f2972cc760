using System.Diagnostics;
using Loam.ECS;
using Orrery.Testing;

namespace Orrery.Benchmarks;

/// <summary>Two armies that meet on an open field and fight to the end. Measured are the ten seconds after they have met.</summary>
public static class FightBench
{
    const int approach = 90;
    const int measured = 300;

    // Land and air, blows, shots and splashes.
    static readonly int[] kinds = [1101, 1102, 1103, 1105, 1101, 1102, 1103, 1106, 1107, 1109];

    public static void Run(TextWriter output)
    {
        using var battle = new BenchBattle();
        // The runtime compiles hot code anew while it runs. Without this the first figures would show that.
        Run(battle, 500, TextWriter.Null);
        foreach (int count in (int[])[100, 500, 2000])
            Run(battle, count, output);
    }

    static void Run(BenchBattle battle, int count, TextWriter output)
    {
        battle.InTick(() => Place(battle, count));
        battle.Simulate(approach);
        battle.world.systemTimes = new SystemTimes();
        var kept = new OrreryState();
        kept.Initialize(battle.world, freeze: true, restore: false);
        int fallen = battle.units.Count;
        double again = 0;
        var watch = Stopwatch.StartNew();
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        battle.Simulate(measured);
        double perTick = watch.Elapsed.TotalMilliseconds / measured;
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        fallen -= battle.units.Count;
        output.WriteLine($"{count,5} units: {perTick:0.00} ms a tick, {allocated / measured} bytes allocated, {fallen} have fallen");
        foreach (var (system, time) in battle.world.systemTimes.slowest.Take(12))
            output.WriteLine($"         {time.TotalMilliseconds / measured,6:0.000} ms  {system}");
        battle.world.systemTimes = null;
        for (int i = 0; i < 20; i++)
        {
            kept.CopyFrom(battle.world.GetState());
            battle.Simulate(8);
            watch.Restart();
            battle.world.GetState().CopyFrom(kept);
            battle.Simulate(8);
            again += watch.Elapsed.TotalMilliseconds / 20;
        }
        output.WriteLine($"         {again:0.0} ms to restore the state and simulate 8 ticks again");
    }

    static void Place(BenchBattle battle, int count)
    {
        foreach (var unit in battle.units)
            unit.Destroy();
        ArmyCommander.SpawnArmies(kinds, count);
    }
}
