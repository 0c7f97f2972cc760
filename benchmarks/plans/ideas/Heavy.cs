using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

/// <summary>A mine and a yard, then the dear fighters together.</summary>
sealed class Heavy : Plan
{
    const int army = 40;

    protected override void TakeStep()
    {
        if (time < 60f && (Build(mine) || Build(yard)) && !IsFull())
            return;
        CallAny(gatheringPlace, time < 30f ? null : card => CostOf(card) >= 5);
        if (OwnFighters().Where(IsAtHome).Sum(WorthOf) >= army)
            AttackWithAll(there);
        else if (FindAttacker() is { } attacker)
            AttackWithAll(attacker);
    }

    float WorthOf(Entity unit) =>
        deck.FirstOrDefault(card => card.type == unit.Read<UnitTypeComponent>().unitType) is { slotId: >= 0 } card ? CostOf(card) : 0f;
}
