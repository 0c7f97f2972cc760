using Hollin.Look;

namespace Orrery.Views;

/// <summary>Shows how far something is with a building by what rises from it again and again.</summary>
public sealed class BuildingProgress
{
    /// <summary>Effects from full progress to none; an empty name plays nothing.</summary>
    public string[] stages = [];

    /// <summary>Seconds from one play to the next.</summary>
    public float interval = 1f;

    // Of the building that effects are made for.
    const float defaultRadius = 5f,
        leastSize = 0.85f;

    float wait;

    /// <param name="at">Where it rises.</param>
    /// <param name="state">Whether there is something to show.</param>
    /// <param name="progress">1 at first, 0 in the end.</param>
    public void Apply(Figure figure, float3 at, bool state, float progress, float deltaTime)
    {
        wait -= deltaTime;
        if (!state || wait > 0f || stages.Length == 0 || stages[StageOf(progress)] is not { Length: > 0 } effect)
            return;
        wait = interval;
        BattleStage.instance.picture.Play(effect, at, figure.side, math.max(leastSize, figure.model.radius / defaultRadius));
    }

    // Health may lie above its maximum for a tick.
    int StageOf(float progress) => math.clamp((int)((1f - progress) * (stages.Length - 1)), 0, stages.Length - 1);
}
