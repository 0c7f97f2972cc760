namespace Orrery.Benchmarks.Plans;

/// <summary>What everybody finds within an hour: builds each clam, gathers twelve fighters, sends all to the other hall, again.</summary>
sealed class GatherAndSend : Plan
{
    const int wave = 12;

    protected override void TakeStep()
    {
        if (!Build(mine) || IsFull())
            CallAny(gatheringPlace);
        if (OwnFighters().Count(IsAtHome) >= wave)
            AttackWithAll(there);
    }
}
