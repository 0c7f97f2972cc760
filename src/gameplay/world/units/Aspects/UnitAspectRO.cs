namespace Orrery.Gameplay;

/// <summary>
/// Reads the unit components that the target search needs, directly from their storages. If an entity doesn't have a component, its values are zero.
/// </summary>
public struct UnitAspectRO
{
    public RegRefRO<Team> teamData;
    public RegRefRO<Owner> ownerData;
    public RegRefRO<UnitAttackLayer> attackLayerData;
    public RegRefRO<UnitMovementLayerRuntime> movementLayerData;
    public RegRefRO<UnitSingleDamage> singleDamageData;
    public RegRefRO<UnitDamageRuntime> damageRuntimeData;
    public RegRefRO<UnitDamagable> isDamageableData;
    public RegRefRO<UnitTypeRuntime> unitTypeData;
    public RegRefRO<UnitDamageBehaviour> targetBehaviourData;
    public RegRefRO<IsBuilding> isBuildingData;
    public RegRefRO<UnitHealthRuntime> healthData;
    public RegRefRO<UnitHealthMaxRuntime> healthMaxData;
    public RegRefRO<Position> positionData;
    public RegRefRO<HealInRangeRuntime> healInRangeData;
    public RegRefRO<UnitCanMove> unitCanMoveData;
    public RegRefRO<NavMeshAgentProperties> navMeshAgentPropertiesData;
    public RegRefRO<NavMeshAgentPath> navMeshAgentPathData;
    public RegRefRO<NavMeshAgent> navMeshAgentData;
    public RegRefRO<UnitRadius> radiusData;
    public RegRefRO<IsShadowCopy> shadowCopyData;
    public RegRefRO<IsFogOfWarIgnore> isFogOfWarIgnoreData;
    public RegRefRO<CurrentMovementData> currentMovementDataData;
    public RegRefRO<CurrentAttackData> currentAttackDataData;
    public RegRefRO<AutoAttackRangeDisallow> autoAttackRangeDisallowData;
    public RegRefRO<IsUnitMelee> isMeleeData;
    public RegRefRO<UnitFireMinRange> fireRangeMinData;
    public RegRefRO<UnitFireRangeRuntime> fireRangeData;
    public RegRefRO<UnitFireCone> fireConeData;
    public RegRefRO<FogOfWarRangeRuntime> fowRangeData;
    public RegRefRO<UnitIsMoving> unitIsMovingData;
    public RegRefRO<UnitPathIndex> unitPathIndexData;
    public RegRefRO<CalculatePath> calculatePathData;
    public RegRefRO<PathNavMesh> pathNavMeshData;
    public RegRefRO<UnitCanAttackOnMove> unitCanAttackOnMoveData;
    public RegRefRO<UnitFirstFireCooldown> unitFirstFireCooldownData;
    public RegRefRO<UnitFirstFireCooldownCurrent> unitFirstFireCooldownCurrentData;
    public RegRefRO<ManualAttackTarget> manualAttackTargetData;
    public RegRefRO<UnitAttackBreak> unitAttackBreakData;
    public RegRefRO<FogVisibility> fogVisibilityData;
    public RegRefRO<IsFogOfWarObject> isFogOfWarObjectData;
    public RegRefRO<AttackTargets> attackTargetsData;
    public RegRefRO<UnitHasManualCommand> unitHasManualCommandData;

    public readonly uint team(int id) => teamData.Value(id, state).id;

    public readonly Entity owner(int id) => ownerData.Value(id, state).player;

    public readonly UnitAttackLayer unitAttackLayer(int id) => attackLayerData.Value(id, state);

    public readonly Layer attackLayer(int id) => attackLayerData.Value(id, state).value;

    public readonly Layer movementLayer(int id) => movementLayerData.Value(id, state).value;

    public readonly UnitSingleDamage singleDamage(int id) => singleDamageData.Value(id, state);

    public readonly bool hasUnitSingleDamage(int id) => singleDamageData.Has(id, state);

    public readonly UnitDamageRuntime damageRuntime(int id) => damageRuntimeData.Value(id, state);

    public readonly bool hasUnitDamage(int id) => damageRuntimeData.Has(id, state);

    public readonly bool unitDamagable(int id) => isDamageableData.Has(id, state);

    public readonly UnitTypeRuntime unitType(int id) => unitTypeData.Value(id, state);

    public readonly bool hasUnitType(int id) => unitTypeData.Has(id, state);

    public readonly TargetBehaviour targetBehaviour(int id) => targetBehaviourData.Value(id, state).targetBehaviour;

    public readonly bool isBuilding(int id) => isBuildingData.Has(id, state);

    public readonly float health(int id) => healthData.Value(id, state).value;

    public readonly float maxHealth(int id) => healthMaxData.Value(id, state).value;

    public readonly float3 position(int id) => positionData.Value(id, state).value;

    public readonly HealInRangeRuntime healInRange(int id) => healInRangeData.Value(id, state);

    public readonly bool isHealer(int id) => healInRangeData.Has(id, state);

    public readonly NavMeshAgentProperties navMeshAgentProperties(int id) => navMeshAgentPropertiesData.Value(id, state);

    public readonly bool hasNavMeshAgentProperties(int id) => navMeshAgentPropertiesData.Has(id, state);

    public readonly float radius(int id) => radiusData.Value(id, state).value;

    public readonly IsShadowCopy shadowCopy(int id) => shadowCopyData.Value(id, state);

    public readonly bool isShadowCopy(int id) => shadowCopyData.Has(id, state);

    public readonly bool isFogOfWarIgnore(int id) => isFogOfWarIgnoreData.Has(id, state);

    public readonly bool isFogOfWarObject(int id) => isFogOfWarObjectData.Has(id, state);

    public readonly FogVisibility fogVisibility(int id) => fogVisibilityData.Value(id, state);

    public readonly bool hasFogVisibility(int id) => fogVisibilityData.Has(id, state);

    public readonly CurrentMovementData currentMovementData(int id) => currentMovementDataData.Value(id, state);

    public readonly bool isMelee(int id) => isMeleeData.Has(id, state);

    public readonly float fireRangeMin(int id) => fireRangeMinData.Value(id, state).value;

    public readonly float fireRange(int id) => fireRangeData.Value(id, state).value;

    public readonly float fireCone(int id) => fireConeData.Value(id, state).angle;

    public readonly float fowRange(int id) => fowRangeData.Value(id, state).value;

    public readonly bool hasUnitIsMoving(int id) => unitIsMovingData.Has(id, state);

    public readonly bool hasUnitPathIndex(int id) => unitPathIndexData.Has(id, state);

    public readonly bool hasCalculatePath(int id) => calculatePathData.Has(id, state);

    public readonly bool hasPathNavMesh(int id) => pathNavMeshData.Has(id, state);

    public readonly bool isUnitCanAttackOnMove(int id) => unitCanAttackOnMoveData.Has(id, state);

    public readonly UnitFirstFireCooldown unitFirstFireCooldown(int id) => unitFirstFireCooldownData.Value(id, state);

    public readonly UnitFirstFireCooldownCurrent unitFirstFireCooldownCurrent(int id) => unitFirstFireCooldownCurrentData.Value(id, state);

    public readonly ManualAttackTarget manualAttackTarget(int id) => manualAttackTargetData.Value(id, state);

    public readonly bool hasManualAttackTarget(int id) => manualAttackTargetData.Has(id, state);

    public readonly bool hasUnitAttackBreak(int id) => unitAttackBreakData.Has(id, state);

    public readonly AttackTargets attackTargets(int id) => attackTargetsData.Value(id, state);

    public readonly bool isMoving(int id) => hasUnitIsMoving(id) || hasUnitPathIndex(id) || hasCalculatePath(id) || hasPathNavMesh(id);

    /// <summary>Whether the healer can't choose itself at the moment.</summary>
    public readonly bool healerIgnoreSelf(Entity entity) => !healInRange(entity.id).self || !UnitUtils.CanHeal(in entity, in entity, checkConnection: false);

    public readonly State state => Worlds.current.currentState!;
}
