using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

/// <summary>Only those who shoot, and nothing built: each steps back from whoever comes near him with claws.</summary>
sealed class Kite : Plan
{
    const int wave = 14;

    /// <summary>From where claws are near, and how far one goes from them.</summary>
    const float tooNear = 9f,
        retreat = 14f;

    protected override void TakeStep()
    {
        CallAny(gatheringPlace, card => IsShooter(card) && !IsFlyer(card) && !IsHealer(card));
        if (steps % 2 == 1 && StepBack())
            return;
        if (!Strike(wave))
            Hold(gatheringPlace);
    }

    bool IsHealer(Unit card) => DataOf(card).Has<UnitIsHealer>();

    /// <summary>A drag for the one who needs it most. False when nobody does.</summary>
    bool StepBack()
    {
        var claws = SeenEnemies().Where(static unit => unit.Has<IsUnitMelee>()).Select(static unit => unit.GetPosition()).ToList();
        var pressed = OwnFighters()
            .Where(unit => !UnitMovementUtils.IsMoving(in unit) || unit.Has<AttackTargets>())
            .Select(unit => (unit, enemy: claws.OrderBy(claw => math.distancesq(claw, unit.GetPosition())).FirstOrDefault(home)))
            .Where(one => claws.Count > 0 && IsNear(one.unit, one.enemy, tooNear))
            .OrderBy(static one => math.distancesq(one.enemy, one.unit.GetPosition()))
            .FirstOrDefault();
        if (!pressed.unit.IsAlive())
            return false;
        var place = pressed.unit.GetPosition();
        SendOne(pressed.unit, place + math.normalize(place - pressed.enemy + (home - place) * 0.05f) * retreat);
        return true;
    }
}
