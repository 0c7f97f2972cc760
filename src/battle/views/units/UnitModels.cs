using Hollin.Look;
using Hollin.Modelling;

namespace Orrery.Views;

public static class UnitModels
{
    /// <summary>Buildings are made for the right side of the field. On the left, too, their doors open towards the middle.</summary>
    public static ModelAsset ModelOf(string path, bool isBuildingOnLeft)
    {
        var model = Engine.current.assets.LoadForGood<ModelAsset>(path);
        return isBuildingOnLeft ? model.mirrored : model;
    }
}

/// <summary>Builds the meshes of all units before the battle starts: in the middle of it each would cost a frame.</summary>
public sealed class PreloadModelsSystem : SystemBase, ILoadableSystem
{
    public void Load(Action onComplete)
    {
        var picture = BattleStage.instance.picture;
        foreach (var config in GetFeature<UnitsFeature>().loadedConfigs)
        {
            if (!config.Has<UnitIcon>())
                continue;
            string model = config.Read<UnitIcon>().model.path!;
            picture.Add(model).Remove();
            if (config.Has<IsBuilding>())
                picture.Add(UnitModels.ModelOf(model, isBuildingOnLeft: true)).Remove();
        }
        onComplete();
    }
}
