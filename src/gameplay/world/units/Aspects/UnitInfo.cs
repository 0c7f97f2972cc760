namespace Orrery.Gameplay;

/// <summary>A unit with its components, which can be changed. A temporary value that owns nothing.</summary>
public readonly struct UnitInfo(Entity entity)
{
    public readonly Entity entity = entity;

    public ref ManualAttackTarget manualAttackTarget => ref AspectsExt.unitAspect.manualAttackTarget(entity.id);
    public ref Entity owner => ref AspectsExt.unitAspect.owner(entity.id);
    public ref UnitDamageRuntime damageRuntime => ref AspectsExt.unitAspect.damageRuntime(entity.id);
    public ref CurrentAttackData currentAttackData => ref AspectsExt.unitAspect.currentAttackData(entity.id);
    public bool hasUnitDamage => AspectsExt.unitAspect.hasUnitDamage(entity.id);
    public bool canMove => AspectsExt.unitAspect.canMove(entity.id);
}
