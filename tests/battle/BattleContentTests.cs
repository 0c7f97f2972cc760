using Hollin;

namespace Orrery.Tests;

public sealed class BattleContentTests : IDisposable
{
    readonly Engine engine = new();

    public BattleContentTests() => BattleAssets.Register(engine.assets);

    public void Dispose() => engine.Dispose();

    [Fact]
    public void EverythingThatBattlesAreWrittenWithCanBeRead() => Assert.Empty(engine.assets.CheckAll("battle", "bots", "cards", "maps", "players", "tables/tables", "units"));

    [Fact]
    public void EveryCardAndItsUnitHaveAFaceAndAName()
    {
        foreach (string path in engine.assets.List("cards"))
        {
            var card = engine.assets.Load<DataConfig>(path, this);
            Assert.True(card.TryRead(out UnitCaption caption) && caption.caption is { isEmpty: false }, $"{path}.json names no text for the card: set \"UnitCaption\".");
            Assert.True(card.TryRead(out UnitData unit) && !unit.value.isEmpty, $"{path}.json names no unit: set \"UnitData\".");
            foreach (var config in (DataConfig[])[card, unit.value.Load(this)])
                Assert.True(config.TryRead(out UnitIcon icon) && !icon.icon.isEmpty, $"{config.path}.json names no model: set \"UnitIcon\".");
        }
    }
}
