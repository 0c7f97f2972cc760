using Hollin;
using Loam.ECS;

namespace Orrery.Tests;

public sealed class BattleStartTests
{
    [Fact]
    public void ALocalBattleLoadsItsMapAndBegins()
    {
        using var engine = new Engine();
        BattleAssets.Register(engine.assets);
        BattleScenes.Register(engine.scenes);
        string? failure = null;
        Battle.onFailed += text => failure = text;
        Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] });
        for (int i = 0; i < 200; i++)
            engine.RunFrame(0.033f);
        Assert.Null(failure);
        Assert.True(Worlds.current.GetState<OrreryState>().gameIsStarted);
    }
}
