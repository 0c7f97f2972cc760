namespace Orrery.Gameplay;

/// <summary>A feature whose systems don't run while the game pauses: its filters match nothing then.</summary>
public abstract class PausingFeature : Feature
{
    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>();
}
