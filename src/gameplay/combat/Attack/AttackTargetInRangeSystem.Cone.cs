namespace Orrery.Gameplay;

public sealed partial class AttackTargetInRangeSystem
{
    /// <summary>
    /// The attack is aimed at the first target. It also hits other enemies that are in the cone now, up to the unit's maximum number of targets.
    /// </summary>
    void AddThoseInCone(in Entity unit, ref StackArray10<Entity> targets)
    {
        var first = targets[0];
        int max = unit.Read<MultipleAttackTargets>().maxTargets;
        if (max <= 1 || !IsUsable(in unit, in first))
            return;
        float reach = AttackUnitUtils.GetRadius(in unit) + unit.Read<UnitFireRangeRuntime>().value + maxFighterRadius;
        var source = SourceUnit.Of(in unit, reach);
        var near = feature.search.Find(in source);
        float angle = unit.Read<UnitFireCone>().angle;
        float2 from = source.position,
            direction = GetDirection(in unit, in first);
        int count = 1;
        targets.Resize(max);
        for (int i = 0; i < near.Length && count < targets.Length; i++)
        {
            var other = near[i];
            if (
                other != first
                && MathUtils.IsTargetInCone(in from, in direction, from + GetDirection(in unit, in other), angle)
                && CanStrike(in unit, in other)
            )
                targets[count++] = other;
        }
        targets.Resize(count);
    }

    bool CanStrike(in Entity unit, in Entity other) =>
        IsUsable(in unit, in other)
        && AttackUnitUtils.IsTargetInRange(in unit, in other, rangeFactor: 1f)
        && UnitUtils.CanDamage(in unit, in other, checkHealAbility: true, checkConnection: true);
}
