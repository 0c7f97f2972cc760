using Hollin;
using Orrery.Gameplay.Features.Gameplay.Core;
using Orrery.Gameplay.Features.Input;
using Orrery.Modules;
using Orrery.Testing;

namespace Orrery.Tests;

public sealed class MatchOfTwoTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("replays-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void AStoredMatchTakesTheSameCourseAgain()
    {
        using var engine = new Engine();
        engine.data.folder = folder;
        BattleAssets.Register(engine.assets);
        BattleScenes.Register(engine.scenes);
        MatchOfTwo.Load(engine, MatchOfTwo.parameters);
        var input = Worlds.current.GetFeature<InputFeature>()!;
        for (int i = 0; i < 8; i++)
        {
            input.MoveAllUnits(new PlayerActionMoveAllUnits { position = new float3(i * 9f - 30f, 0f, 5f) });
            MatchOfTwo.Run(engine, ticks: 40);
        }
        var end = Worlds.current.GetCurrentTick();
        var places = Places();
        engine.RunUntil(Worlds.current.GetModule<ReplaysModule>()!.SaveReplay());
        Leave(engine);

        var replay = Assert.Single(Replays.Load());
        MatchOfTwo.Load(engine, replay.CreateParameters() with { showUI = false });
        Worlds.current.networkModule!.SetReplayMode(true);
        while (Worlds.current.GetCurrentTick() < end)
            MatchOfTwo.Run(engine, ticks: 1);
        Assert.Equal(places, Places());
        Leave(engine);
    }

    [Fact]
    public void RubbishFromAnotherPlayerDoesNothingForHimAndNothingToOthers()
    {
        using var engine = new Engine();
        engine.data.folder = folder;
        BattleAssets.Register(engine.assets);
        BattleScenes.Register(engine.scenes);
        MatchOfTwo.Load(engine, MatchOfTwo.parameters);
        MatchOfTwo.Run(engine, ticks: 20);
        var peer = HostilePeer.Join(Worlds.current, seed: 1);
        for (int i = 0; i < 100; i++)
        {
            peer.Send(packets: 300);
            MatchOfTwo.Run(engine, ticks: 1);
        }
        Assert.InRange(Worlds.current.GetModule<NetworkModule>()!.droppedPackets, 20_000, 30_000);
        Assert.Equal(0, peer.ordersForOthers);
        Leave(engine);
    }

    static void Leave(Engine engine)
    {
        bool hasLeft = false;
        Battle.current!.Exit(() => hasLeft = true);
        while (!hasLeft)
            engine.RunFrame(MatchOfTwo.tick);
    }

    static string Places()
    {
        var places = new List<string>();
        foreach (var unit in Worlds.current.GetFeature<UnitsFeature>()!.allUnits)
            places.Add($"{unit.id} {unit.GetPosition()}");
        return string.Join('\n', places);
    }
}
