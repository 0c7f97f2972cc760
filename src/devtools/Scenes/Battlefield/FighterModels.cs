using Hollin;
using Hollin.Modelling;
using Loam.ECS;
using Orrery.App;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>The models of all fighters that players can own, in the order of the server's table.</summary>
static class FighterModels
{
    public static IEnumerable<ModelAsset> Load(object owner)
    {
        var assets = Engine.current.assets;
        int[] fighters = AuthoredTables.ReadFighters();
        return assets
            .List("cards")
            .Select(path => assets.Load<DataConfig>(path, owner))
            .Where(card => fighters.Contains(card.Read<UnitTypeComponent>().unitType))
            .OrderBy(card => Array.IndexOf(fighters, card.Read<UnitTypeComponent>().unitType))
            .Select(card => card.Read<UnitIcon>().model.Load(owner));
    }
}
