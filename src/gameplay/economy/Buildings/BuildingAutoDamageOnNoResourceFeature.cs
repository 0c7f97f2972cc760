using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Buildings that live on what is mined decay while their owner has no working mine.</summary>
public sealed class BuildingAutoDamageOnNoResourceFeature : Feature
{
    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>();

    protected override void OnConstruct()
    {
        AddSystem<PlayerAutoDamageTimerResetSystem>();
        AddSystem<BuildingAutoDamageOnNoResourceSystem>();
        AddSystem<BuildingAutoDamageSystem>();
    }
}
