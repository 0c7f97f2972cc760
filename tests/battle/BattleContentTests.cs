using Hollin;

namespace Orrery.Tests;

public sealed class BattleContentTests
{
    [Fact]
    public void EverythingThatBattlesAreWrittenWithCanBeRead()
    {
        using var engine = new Engine();
        BattleAssets.Register(engine.assets);
        Assert.Empty(engine.assets.CheckAll("battle", "cards", "maps", "players", "units"));
    }
}
