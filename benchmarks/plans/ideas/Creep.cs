using Hollin;

namespace Orrery.Benchmarks.Plans;

/// <summary>Goes forward a little every half minute, builds a tower wherever one can stand, and never farther than these help.</summary>
sealed class Creep : Plan
{
    const float pace = 30f,
        stretch = 0.08f,
        first = 0.2f;

    protected override void TakeStep()
    {
        float share = MathF.Min(1f, first + MathF.Floor(time / pace) * stretch);
        var place = math.lerp(home, there, share);
        bool isSpared = BuildMines();
        if (isSpared && (!Build(spire) || IsFull()))
            CallArmy(share < 1f ? place : there);
        if (FindAttacker() != null || !March(place))
            Hold(place);
    }
}
