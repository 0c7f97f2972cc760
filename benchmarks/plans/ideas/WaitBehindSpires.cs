namespace Orrery.Benchmarks.Plans;

/// <summary>Lets the sea decide.</summary>
sealed class WaitBehindSpires : Plan
{
    protected override void TakeStep()
    {
        if ((Build(spire, isMineSpared: false) || Raise(spire)) && !IsFull())
            return;
        Call(DrawCard(), gatheringPlace);
        Defend();
    }
}
