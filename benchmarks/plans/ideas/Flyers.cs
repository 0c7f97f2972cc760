namespace Orrery.Benchmarks.Plans;

/// <summary>As many fighters who fly as there are, which most others can't hit.</summary>
sealed class Flyers : Plan
{
    const int wave = 20;

    protected override void TakeStep()
    {
        if (BuildMines())
            CallBest(gatheringPlace, IsFlyer);
        if (!Strike(wave))
            Hold(gatheringPlace);
    }
}
