namespace Orrery.Benchmarks.Plans;

/// <summary>Only dear fighters, few and together.</summary>
sealed class Heavy : Plan
{
    const int dear = 5,
        wave = 12;

    protected override void TakeStep()
    {
        if (BuildMines())
            CallBest(gatheringPlace, card => CostOf(card) >= dear);
        if (!Strike(wave))
            Hold(gatheringPlace);
    }
}
