using Orrery.Gameplay;

namespace Orrery.Tests.Abilities;

/// <inheritdoc cref="Promise"/>
/// <param name="measure">Returns the promised and the measured value, from trials with and without the effect. Null: no check.</param>
sealed record FighterPromise(string text, Func<Trial, Trial, float[], (float promised, float got)>? measure) : Promise(text)
{
    /// <summary>Called after perks have changed the fighter, before it attacks.</summary>
    public Action<Trial>? prepare { get; init; }

    /// <summary>Places the target just outside of the normal range.</summary>
    public bool isAtTheEdge { get; init; }
    public UnitGroupType target { get; init; } = UnitGroupType.GroundUnit;
    public bool hasFriend { get; init; }

    /// <summary>Distance from the target to a second one; 0 for none.</summary>
    public float secondBehind { get; init; }

    /// <summary>For rare effects: one success in so many trials is enough.</summary>
    public int tries { get; init; } = 1;

    /// <summary>For chances: extra hits per tick by the fighter; negative: on the fighter.</summary>
    public int hitsATick { get; init; }
}
