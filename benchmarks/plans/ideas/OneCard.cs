namespace Orrery.Benchmarks.Plans;

/// <summary>One card over and over, in each match another one.</summary>
sealed class OneCard : Plan
{
    protected override void TakeStep()
    {
        Call(deck[seed / 2 % deck.Length], there);
        AttackWithAll(there);
    }
}
