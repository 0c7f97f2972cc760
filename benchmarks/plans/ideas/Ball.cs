namespace Orrery.Benchmarks.Plans;

/// <summary>A mixed army that is always together: forward when nobody stronger is seen, else back to the hall.</summary>
sealed class Ball : Plan
{
    const int wave = 16;

    protected override void TakeStep()
    {
        if (BuildMines())
            CallArmy(gatheringPlace);
        if (!Strike(wave))
            Hold(gatheringPlace);
    }
}
