using Orrery.Views;

namespace Orrery;

/// <summary>Writes down what has been commanded in a match.</summary>
public sealed class ReplaysModule : IModuleBase
{
    static readonly int2 pictureSize = new(480, 270);

    public World world { get; set; } = null!;

    public void OnConstruct() { }

    public void OnDeconstruct() { }

    /// <summary>Keeps the match up to now. Battles on this machine alone are not kept.</summary>
    public Task SaveReplay()
    {
        if (Battle.current is not { parameters.type: BattleType.Matchmaking } battle)
            return Task.CompletedTask;
        var replay = new BattleReplay(
            world.GetState<OrreryState>().matchingParameters!,
            [.. world.GetModule<StatesHistoryModule>()!.GetEvents()],
            TakePicture(),
            world.GetCurrentTick().v,
            world.ReadSharedData<Gameplay.GameTime>().elapsed,
            new Dictionary<int, DivisionLimits?>(battle.replayDivisionRestrictionsToSave),
            FindWinner()
        );
        // The disk takes its time, and the picture goes on.
        return Task.Run(() => Replays.Save(replay));
    }

    static int? FindWinner()
    {
        if (!EndMatchFeature.TryGetWinner(out var winner))
            return null;
        return winner.IsAlive() ? (int)winner.Read<PlayerData>().player : 0;
    }

    static byte[] TakePicture()
    {
        var engine = Engine.current;
        if (engine.gpu is HeadlessGpu || engine.scenes.FindFirst<BattleStage>() is not { } stage)
            return [];
        using var target = new RenderTarget(pictureSize.x, pictureSize.y, name: "replay");
        var (camera, shown) = (stage.camera, stage.camera.target);
        camera.target = target;
        camera.Draw();
        camera.target = shown;
        return engine.painting.Encode(target.ReadPicture());
    }
}
