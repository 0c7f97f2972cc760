using Loam.ECS;
using Orrery.Gameplay.Common.Views;

namespace Orrery.Gameplay.Features.Gameplay.Core.Units.Views;

public static class UnitModels
{
    /// <summary>The model's asset.</summary>
    public static string NameOf(DataConfig config, string icon) => (config.Has<IsBuilding>() ? "buildings/" : "fighters/") + icon;
}

/// <summary>Builds the meshes of all units before the battle starts: in the middle of it each would cost a frame.</summary>
public sealed class PreloadModelsSystem : SystemBase, ILoadableSystem
{
    public void Load(Action onComplete)
    {
        var picture = BattleStage.instance.picture;
        foreach (var config in GetFeature<UnitsFeature>().loadedConfigs)
            if (config.Has<UnitIcon>())
                picture.Add(UnitModels.NameOf(config, config.Read<UnitIcon>().icon)).Remove();
        onComplete();
    }
}
