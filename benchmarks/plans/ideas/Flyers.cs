namespace Orrery.Benchmarks.Plans;

/// <summary>Only fighters who fly, past all that stands in the way.</summary>
sealed class Flyers : Plan
{
    const int wave = 8;

    protected override void TakeStep()
    {
        if (!Build(mine) || IsFull())
            CallAny(gatheringPlace, deck.Any(IsFlyer) && time > 20f ? IsFlyer : null);
        if (OwnFighters().Count(IsAtHome) >= wave)
            AttackWithAll(there);
        else if (FindAttacker() is { } attacker)
            AttackWithAll(attacker);
    }
}
