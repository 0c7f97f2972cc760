namespace Orrery.Gameplay;

/// <summary>Its filters find nobody while the game pauses, so that its systems rest.</summary>
public abstract class PausingFeature : Feature
{
    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>();
}
