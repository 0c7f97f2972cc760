namespace Orrery.Benchmarks.Plans;

/// <summary>Spends everything on fighters for half a minute, and sends all, and whoever comes after.</summary>
sealed class AllIn : Plan
{
    protected override void TakeStep()
    {
        CallArmy(time < 30f ? gatheringPlace : there);
        if (time >= 30f)
            AttackWithAll(there);
    }
}
