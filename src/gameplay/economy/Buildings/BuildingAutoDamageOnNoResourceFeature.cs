namespace Orrery.Gameplay;

/// <summary>Buildings that live on what is mined decay while their owner has no working mine.</summary>
public sealed class BuildingAutoDamageOnNoResourceFeature : PausingFeature
{
    protected override void OnConstruct()
    {
        AddSystem<PlayerAutoDamageTimerResetSystem>();
        AddSystem<BuildingAutoDamageOnNoResourceSystem>();
        AddSystem<BuildingAutoDamageSystem>();
    }
}
