namespace Orrery.Benchmarks.Plans;

/// <summary>Mines first, then one great attack before the other is ready, with all that comes after.</summary>
sealed class TimingPush : Plan
{
    protected override void TakeStep()
    {
        if (time < 45f && Build(mine) && !IsFull())
            return;
        if (time < 75f)
        {
            CallAny(gatheringPlace);
            Defend();
            return;
        }
        CallAny(there);
        AttackWithAll(there);
    }
}
