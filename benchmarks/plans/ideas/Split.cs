using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

/// <summary>Half of them go to the hall, the others at the same time to the yard behind it.</summary>
sealed class Split : Plan
{
    const int wave = 14;

    readonly Queue<Entity> aside = [];

    protected override void TakeStep()
    {
        if (BuildMines())
            CallArmy(gatheringPlace);
        if (aside.Count > 0)
        {
            // One drag after the other, two in a second.
            if (aside.Dequeue() is var unit && unit.IsAlive())
                SendOne(in unit, FindYard());
            return;
        }
        var ready = OwnFighters().Where(IsAtHome).ToList();
        if (ready.Count < wave || steps % 8 != 0)
        {
            if (ready.Count * 2 >= OwnFighters().Count())
                Hold(gatheringPlace);
            return;
        }
        AttackWithAll(there);
        foreach (var unit in ready.OrderByDescending(static unit => unit.Read<Speed>().value).Take(wave / 2))
            aside.Enqueue(unit);
    }

    float3 FindYard()
    {
        foreach (var building in units.allBuildings)
            if (building.Read<UnitTypeComponent>().unitType == yard && !UnitUtils.IsNeutralOrEmpty(in building) && UnitUtils.GetOwner(in building) != player)
                return building.GetPosition();
        return there;
    }
}
