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

    [Fact]
    public void WhatBuildingsBecomeAndMakeHasACard()
    {
        var known = engine.assets.List("cards").Select(path => engine.assets.Load<DataConfig>(path, this).Read<Gameplay.Features.Gameplay.Core.Units.Components.UnitType>().unitType).ToHashSet();
        foreach (string path in engine.assets.List("units").Where(static path => !path.Contains("templates")))
        {
            var unit = engine.assets.Load<DataConfig>(path, this);
            var named = (unit.Read<IsConvertable>().to ?? []).Select(static offer => offer.unitType)
                .Concat(unit.Read<BuildingUnitsBuild>().unitsArr ?? []).Concat(unit.Read<UnitCanBuildInBuildings>().items ?? []);
            Assert.All(named, type => Assert.True(known.Contains(type), $"{path}.json names type {type}, which has no card under content/cards/."));
        }
    }
}
