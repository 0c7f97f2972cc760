namespace Orrery.Gameplay;

/// <summary>A unit with its components, for reading only. A temporary value that owns nothing.</summary>
public readonly struct UnitInfoRO(Entity entity) : IEquatable<UnitInfoRO>
{
    public readonly Entity entity = entity;

    public uint team => AspectsExt.unitAspectRO.team(entity.id);
    public Entity owner => AspectsExt.unitAspectRO.owner(entity.id);
    public UnitAttackLayer unitAttackLayer => AspectsExt.unitAspectRO.unitAttackLayer(entity.id);
    public Layer attackLayer => AspectsExt.unitAspectRO.attackLayer(entity.id);
    public Layer movementLayer => AspectsExt.unitAspectRO.movementLayer(entity.id);
    public UnitSingleDamage singleDamage => AspectsExt.unitAspectRO.singleDamage(entity.id);
    public bool hasUnitSingleDamage => AspectsExt.unitAspectRO.hasUnitSingleDamage(entity.id);
    public UnitDamageRuntime damageRuntime => AspectsExt.unitAspectRO.damageRuntime(entity.id);
    public bool hasUnitDamage => AspectsExt.unitAspectRO.hasUnitDamage(entity.id);
    public bool unitDamagable => AspectsExt.unitAspectRO.unitDamagable(entity.id);
    public UnitTypeRuntime unitType => AspectsExt.unitAspectRO.unitType(entity.id);
    public bool hasUnitType => AspectsExt.unitAspectRO.hasUnitType(entity.id);
    public TargetBehaviour targetBehaviour => AspectsExt.unitAspectRO.targetBehaviour(entity.id);
    public bool isBuilding => AspectsExt.unitAspectRO.isBuilding(entity.id);
    public float health => AspectsExt.unitAspectRO.health(entity.id);
    public float maxHealth => AspectsExt.unitAspectRO.maxHealth(entity.id);
    public float3 position => AspectsExt.unitAspectRO.position(entity.id);
    public HealInRangeRuntime healInRange => AspectsExt.unitAspectRO.healInRange(entity.id);
    public bool isHealer => AspectsExt.unitAspectRO.isHealer(entity.id);
    public NavMeshAgentProperties navMeshAgentProperties => AspectsExt.unitAspectRO.navMeshAgentProperties(entity.id);
    public bool hasNavMeshAgentProperties => AspectsExt.unitAspectRO.hasNavMeshAgentProperties(entity.id);
    public float radius => AspectsExt.unitAspectRO.radius(entity.id);
    public IsShadowCopy shadowCopy => AspectsExt.unitAspectRO.shadowCopy(entity.id);
    public bool isShadowCopy => AspectsExt.unitAspectRO.isShadowCopy(entity.id);
    public bool isFogOfWarIgnore => AspectsExt.unitAspectRO.isFogOfWarIgnore(entity.id);
    public bool isFogOfWarObject => AspectsExt.unitAspectRO.isFogOfWarObject(entity.id);
    public FogVisibility fogVisibility => AspectsExt.unitAspectRO.fogVisibility(entity.id);
    public bool hasFogVisibility => AspectsExt.unitAspectRO.hasFogVisibility(entity.id);
    public CurrentMovementData currentMovementData => AspectsExt.unitAspectRO.currentMovementData(entity.id);
    public bool isMelee => AspectsExt.unitAspectRO.isMelee(entity.id);
    public float fireRangeMin => AspectsExt.unitAspectRO.fireRangeMin(entity.id);
    public float fireRange => AspectsExt.unitAspectRO.fireRange(entity.id);
    public float fireCone => AspectsExt.unitAspectRO.fireCone(entity.id);
    public float fowRange => AspectsExt.unitAspectRO.fowRange(entity.id);
    public bool hasUnitIsMoving => AspectsExt.unitAspectRO.hasUnitIsMoving(entity.id);
    public bool hasUnitPathIndex => AspectsExt.unitAspectRO.hasUnitPathIndex(entity.id);
    public bool hasCalculatePath => AspectsExt.unitAspectRO.hasCalculatePath(entity.id);
    public bool hasPathNavMesh => AspectsExt.unitAspectRO.hasPathNavMesh(entity.id);
    public bool isUnitCanAttackOnMove => AspectsExt.unitAspectRO.isUnitCanAttackOnMove(entity.id);
    public UnitFirstFireCooldown unitFirstFireCooldown => AspectsExt.unitAspectRO.unitFirstFireCooldown(entity.id);
    public UnitFirstFireCooldownCurrent unitFirstFireCooldownCurrent => AspectsExt.unitAspectRO.unitFirstFireCooldownCurrent(entity.id);
    public ManualAttackTarget manualAttackTarget => AspectsExt.unitAspectRO.manualAttackTarget(entity.id);
    public bool hasManualAttackTarget => AspectsExt.unitAspectRO.hasManualAttackTarget(entity.id);
    public bool hasUnitAttackBreak => AspectsExt.unitAspectRO.hasUnitAttackBreak(entity.id);
    public AttackTargets attackTargets => AspectsExt.unitAspectRO.attackTargets(entity.id);
    public bool isMoving => AspectsExt.unitAspectRO.isMoving(entity.id);
    public bool healerIgnoreSelf => AspectsExt.unitAspectRO.healerIgnoreSelf(entity);

    public static bool operator ==(UnitInfoRO a, UnitInfoRO b) => a.entity == b.entity;

    public static bool operator !=(UnitInfoRO a, UnitInfoRO b) => a.entity != b.entity;

    public bool Equals(UnitInfoRO other) => entity == other.entity;

    public override bool Equals(object? other) => other is UnitInfoRO unit && Equals(unit);

    public override int GetHashCode() => entity.id ^ entity.generation;
}
