using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

/// <summary>
/// What everybody finds within an hour: builds each clam, gathers so many fighters, sends all to the other hall, again. Whoever does it by hand sends those who
/// come after them at once, for as long as the attack lasts, and goes home to whoever attacks him there.
/// </summary>
sealed class GatherAndSend(int wave) : Plan
{
    /// <summary>With fewer before the other hall the attack is over.</summary>
    const int leastAttackers = 4;

    bool isAttacking;

    protected override void TakeStep()
    {
        if (BuildMines())
            CallAny(isAttacking ? there : gatheringPlace);
        var fighters = OwnFighters().ToList();
        int atHome = fighters.Count(IsAtHome);
        isAttacking = atHome >= wave || (isAttacking && fighters.Count - atHome >= leastAttackers);
        if (isAttacking)
            AttackWithAll(there);
        else
            AttackWithAll(FindAttacker() ?? gatheringPlace);
    }
}
