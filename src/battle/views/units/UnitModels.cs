using Loam.ECS;
using Orrery.Gameplay.Common.Views;

namespace Orrery.Gameplay.Features.Gameplay.Core.Units.Views;

/// <summary>Builds the meshes of all units before the battle starts: in the middle of it each would cost a frame.</summary>
public sealed class PreloadModelsSystem : SystemBase, ILoadableSystem
{
    public void Load(Action onComplete)
    {
        var picture = BattleStage.instance.picture;
        foreach (var config in GetFeature<UnitsFeature>().loadedConfigs)
            if (config.Has<UnitIcon>())
                picture.Add(config.Read<UnitIcon>().icon.path!).Remove();
        onComplete();
    }
}
