namespace Orrery.Benchmarks.Plans;

/// <summary>Mines first, and no fight until blows go deep into halls. Then one great attack, with all that comes after.</summary>
sealed class TimingPush : Plan
{
    const float wornWalls = 175f;
    const int wave = 14;

    protected override void TakeStep()
    {
        bool isStriking = time > wornWalls && Strike(wave);
        if (BuildMines())
            CallArmy(isStriking ? there : gatheringPlace);
        if (!isStriking)
            Hold(gatheringPlace);
    }
}
