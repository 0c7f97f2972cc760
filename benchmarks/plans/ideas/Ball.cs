using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

/// <summary>Shooters behind strong ones, always together: forward when nobody stronger is seen, else back to the hall.</summary>
sealed class Ball : Plan
{
    const float stride = 30f;
    const float together = 22f;

    protected override void TakeStep()
    {
        if (!Build(mine) || IsFull())
            CallAny(gatheringPlace, steps / 10 % 3 == 0 ? card => !IsShooter(card) : IsShooter);
        if (FindAttacker() is { } attacker)
        {
            AttackWithAll(attacker);
            return;
        }
        var army = OwnFighters().OrderBy(unit => math.distancesq(unit.GetPosition(), there)).ToList();
        if (army.Count < 10)
        {
            AttackWithAll(gatheringPlace);
            return;
        }
        var middle = army[army.Count / 2].GetPosition();
        var near = SeenEnemies().Where(unit => IsNear(in unit, middle, 50f)).ToList();
        bool isTogether = army.Count(unit => IsNear(in unit, middle, together)) > army.Count * 2 / 3;
        if (Strength(near) > Strength(army))
            AttackWithAll(gatheringPlace);
        else if (near.Count > 0)
            AttackWithAll(near[0].GetPosition());
        else
            AttackWithAll(isTogether ? middle + math.normalize(there - middle) * math.min(stride, math.distance(middle, there)) : middle);
    }

    static float Strength(List<Entity> army) =>
        army.Sum(static unit => UnitUtils.GetHealth(in unit)) * army.Sum(static unit => TacticAI.GetUnitDamagePerSecond(in unit));
}
