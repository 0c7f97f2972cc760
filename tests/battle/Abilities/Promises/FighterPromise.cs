using Orrery.Gameplay;

namespace Orrery.Tests.Abilities;

/// <inheritdoc cref="Promise"/>
/// <param name="measure">What was promised, and what a fighter had beside one to whom it doesn't apply. Null for what needs no proof.</param>
sealed record FighterPromise(string text, Func<Trial, Trial, float[], (float promised, float got)>? measure) : Promise(text)
{
    /// <summary>After its perks have changed the fighter, and before he attacks.</summary>
    public Action<Trial>? prepare { get; init; }

    /// <summary>The target stands where only a longer arm reaches it.</summary>
    public bool isAtTheEdge { get; init; }
    public UnitGroupType target { get; init; } = UnitGroupType.GroundUnit;
    public bool hasFriend { get; init; }

    /// <summary>World units from the target to another one; 0 for none.</summary>
    public float secondBehind { get; init; }

    /// <summary>For what happens now and then: once in so many trials is enough.</summary>
    public int tries { get; init; } = 1;

    /// <summary>For what happens by chance: so many more by the fighter, or below 0 on him.</summary>
    public int hitsATick { get; init; }
}
