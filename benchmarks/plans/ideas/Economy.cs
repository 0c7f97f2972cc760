namespace Orrery.Benchmarks.Plans;

/// <summary>Mines and yards first, then everything forward.</summary>
sealed class Economy : Plan
{
    protected override void TakeStep()
    {
        if (time > 180f)
        {
            Call(DrawCard(), there);
            AttackWithAll(there);
        }
        else if (time < 20f)
        {
            TakeZone();
            Build(mine);
        }
        else if (time > 90f || (!Build(mine) && !Build(yard)) || IsFull())
        {
            Call(DrawCard(), gatheringPlace);
            Defend();
        }
    }
}
