using Hollin.Look;

namespace Orrery.Views;

/// <summary>Shows the progress of a building's work, or its damage, by effects that rise from it again and again.</summary>
public sealed class BuildingProgress
{
    /// <summary>The effects in their order, from progress 1 to 0. An empty name plays nothing.</summary>
    public string[] stages = [];

    /// <summary>Seconds from one play to the next.</summary>
    public float interval = 1f;

    // The radius of the building that effects are made for, and their least size.
    const float defaultRadius = 5f,
        leastSize = 0.85f;

    float wait;

    /// <param name="at">Where the effects rise.</param>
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
