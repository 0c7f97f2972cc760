namespace Orrery.Gameplay;

/// <summary>Like <see cref="UnitAspectRO"/>, but components can be changed.</summary>
public struct UnitAspect
{
    public RegRefRW<Team> teamData;
    public RegRefRW<Owner> ownerData;
    public RegRefRW<UnitAttackLayer> attackLayerData;
    public RegRefRW<UnitMovementLayerRuntime> movementLayerData;
    public RegRefRW<UnitSingleDamage> singleDamageData;
    public RegRefRW<UnitDamageRuntime> damageRuntimeData;
    public RegRefRW<UnitDamagable> isDamageableData;
    public RegRefRW<UnitTypeRuntime> unitTypeData;
    public RegRefRW<UnitDamageBehaviour> targetBehaviourData;
    public RegRefRW<IsBuilding> isBuildingData;
    public RegRefRW<UnitHealthRuntime> healthData;
    public RegRefRW<UnitHealthMaxRuntime> healthMaxData;
    public RegRefRW<Position> positionData;
    public RegRefRW<HealInRangeRuntime> healInRangeData;
    public RegRefRW<UnitCanMove> unitCanMoveData;
    public RegRefRW<NavMeshAgentProperties> navMeshAgentPropertiesData;
    public RegRefRW<NavMeshAgentPath> navMeshAgentPathData;
    public RegRefRW<NavMeshAgent> navMeshAgentData;
    public RegRefRW<UnitRadius> radiusData;
    public RegRefRW<IsShadowCopy> shadowCopyData;
    public RegRefRW<IsFogOfWarIgnore> isFogOfWarIgnoreData;
    public RegRefRW<CurrentMovementData> currentMovementDataData;
    public RegRefRW<CurrentAttackData> currentAttackDataData;
    public RegRefRW<AutoAttackRangeDisallow> autoAttackRangeDisallowData;
    public RegRefRW<IsUnitMelee> isMeleeData;
    public RegRefRW<UnitFireMinRange> fireRangeMinData;
    public RegRefRW<UnitFireRangeRuntime> fireRangeData;
    public RegRefRW<UnitFireCone> fireConeData;
    public RegRefRW<FogOfWarRangeRuntime> fowRangeData;
    public RegRefRW<UnitIsMoving> unitIsMovingData;
    public RegRefRW<UnitPathIndex> unitPathIndexData;
    public RegRefRW<CalculatePath> calculatePathData;
    public RegRefRW<PathNavMesh> pathNavMeshData;
    public RegRefRW<UnitCanAttackOnMove> unitCanAttackOnMoveData;
    public RegRefRW<UnitFirstFireCooldown> unitFirstFireCooldownData;
    public RegRefRW<UnitFirstFireCooldownCurrent> unitFirstFireCooldownCurrentData;
    public RegRefRW<ManualAttackTarget> manualAttackTargetData;
    public RegRefRW<UnitAttackBreak> unitAttackBreakData;
    public RegRefRW<FogVisibility> fogVisibilityData;
    public RegRefRW<IsFogOfWarObject> isFogOfWarObjectData;
    public RegRefRW<AttackTargets> attackTargetsData;
    public RegRefRW<UnitHasManualCommand> unitHasManualCommandData;

    public readonly ref ManualAttackTarget manualAttackTarget(int id) => ref manualAttackTargetData.Value(id, state);

    public readonly ref Entity owner(int id) => ref ownerData.Value(id, state).player;

    public readonly ref UnitDamageRuntime damageRuntime(int id) => ref damageRuntimeData.Value(id, state);

    public readonly ref CurrentAttackData currentAttackData(int id) => ref currentAttackDataData.Value(id, state);

    public readonly bool hasUnitDamage(int id) => damageRuntimeData.Has(id, state);

    public readonly bool canMove(int id) => unitCanMoveData.Has(id, state);

    public readonly State state => Worlds.current.currentState!;
}
