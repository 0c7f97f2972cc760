namespace Orrery.Benchmarks.Plans;

/// <summary>Only the cheapest cards, as many as can be had, and always on.</summary>
sealed class Swarm : Plan
{
    const int cheap = 3,
        wave = 24;

    protected override void TakeStep()
    {
        if (BuildMines())
            CallAny(gatheringPlace, card => CostOf(card) <= cheap);
        if (!Strike(wave))
            Hold(gatheringPlace);
    }
}
