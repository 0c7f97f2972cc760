namespace Orrery.Benchmarks.Plans;

/// <summary>Everybody to the other hall from the start.</summary>
sealed class Rush : Plan
{
    protected override void TakeStep()
    {
        Call(DrawCard(), there);
        AttackWithAll(there);
    }
}
