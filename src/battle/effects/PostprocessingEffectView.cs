using Hollin.Look;

namespace Orrery.Views;

/// <summary>Tints the whole picture while the effect lasts: for its owner, or for all players if it is neutral.</summary>
public sealed class PostprocessingEffectView : EffectViewBase
{
    const float secondsToCome = 4f;

    public Color color;

    Grading? postprocessing;

    public PostprocessingEffectView() => isVisibleUnderTheFog = true;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        postprocessing = new Grading(color);
        BattleStage.instance.picture.Add(postprocessing);
    }

    protected override void OnDeInitialize()
    {
        BattleStage.instance.picture.Remove(postprocessing!);
        postprocessing = null;
        base.OnDeInitialize();
    }

    protected override void OnUpdate(float deltaTime)
    {
        bool isMeant = UnitUtils.IsNeutralOrEmpty(entity) || UnitUtils.GetOwner(entity) == world.GetFeature<PlayersFeature>()!.GetActivePlayerEntity();
        // The tint follows its entity's age, so that it doesn't flicker after a rollback.
        float age = world.GetTimeFromTick(world.GetCurrentTick() - creationTick);
        postprocessing!.strength = isMeant ? math.saturate(age / secondsToCome) : 0f;
    }
}
