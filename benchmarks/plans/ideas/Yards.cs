namespace Orrery.Benchmarks.Plans;

/// <summary>Yards and spires first, then everything forward.</summary>
sealed class Yards : Plan
{
    protected override void TakeStep()
    {
        if (time > 240f)
        {
            Call(DrawCard(), there);
            AttackWithAll(there);
        }
        else if (time > 150f || (!Build(yard) && !Build(spire) && !Raise(yard)) || IsFull())
        {
            Call(DrawCard(), gatheringPlace);
            Defend();
        }
    }
}
