namespace Orrery.Benchmarks.Plans;

/// <summary>Looks on.</summary>
sealed class Nothing : Plan
{
    protected override void TakeStep() { }
}
