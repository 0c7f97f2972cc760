using Loam.ECS;
using Orrery.Gameplay.Features.Gameplay.Core;
using Orrery.Gameplay.Features.Gameplay.Mechanics;

namespace Orrery;

/// <summary>
/// All component types of a battle in the one order that every peer shares: their numbers follow from it. A new type gets
/// its line here.
/// </summary>
public static class ComponentsInitializer
{
    static readonly Action[] templateComponents =
    [
        Add<BuildingUnitsBuild>, Add<BulletAttachEffectParent>, Add<BulletOnDestroyEffect>, Add<CardCooldown>, Add<CardCount>,
        Add<EffectOnBuildingComplete>, Add<EffectOnCatch>, Add<EffectOnDestroy>, Add<EffectOnHeal>, Add<EffectOnHit>, Add<EffectOnSpawn>,
        Add<EffectOnSpawnAddition>, Add<EffectOnStop>, Add<EffectViewSource>, Add<HealInRange>, Add<HealInRangePerAttack>,
        Add<HealInRangePerAttackEffect>, Add<TimeCost>, Add<UnitAudioDestroy>, Add<UnitAudioFire>, Add<UnitAudioHit>, Add<UnitBuildRestrictions>,
        Add<UnitCanBuildInBuildings>, Add<UnitUpgradeByTimeLevels>, Add<UnitUpgrades>, Add<BuildingCooldownData>, Add<BulletData>, Add<NameLocalized>,
        Add<SkinIcon>, Add<SkinId>, Add<UnitBlueprint>, Add<UnitCaption>, Add<UnitDamage>, Add<UnitData>, Add<UnitDescription>, Add<UnitGhost>,
        Add<UnitIcon>, Add<UnitViewSource>, Add<UnitViewSourceUI>, Add<ManaCost>, Add<BuildUnitCount>, Add<UnitUpgradeLevels>,
    ];

    static readonly Action[] stateComponents =
    [
        Add<SourceConfig>, Add<SourceConfigs>, Add<DestroyByTime>, Add<CalculatePath>, Add<Loam.ECS.Pathfinding.Features.PathfindingAstar.Components.Path>,
        Add<PathFlowField>, Add<PathNavMesh>, Add<AICreate>,
        Add<AutoHitZone>, Add<BuildingPoint>, Add<BuildingSpawnUnitRange>, Add<BulletHits>, Add<CardLevel>, Add<CardsCount>, Add<CurrentIdleData>,
        Add<CurrentMovementData>, Add<Damage>, Add<DamageHit>, Add<DayNight>, Add<DayNightTimer>, Add<EffectInitialization>, Add<EffectLifetime>,
        Add<FogVisibility>, Add<GameTime>, Add<HealInRangePerAttackRuntime>, Add<HealInRangeRuntime>, Add<InputMaskPriority>, Add<IsShadowCopy>,
        Add<LastHitter>, Add<LocalPlayerInputAction>, Add<ManaPointProduction>, Add<ManaProduction>, Add<ManaProductionOnce>, Add<MultiselectGroup>,
        Add<MultiselectGroupShared>, Add<ObjectMistZone>, Add<OnUnitStop>, Add<OwnerChangeRequest>, Add<PlayerActionCreateOrder>,
        Add<PlayerActionCreateUnit>, Add<PlayerActionMoveAllUnits>, Add<PlayerActionMoveUnitEnd>, Add<PlayerActionSelect>,
        Add<PlayerActionSelectUnits>, Add<PlayerActionUpgradeBuilding>, Add<PlayerBuildRestrictions>, Add<PlayerData>, Add<PlayerMainBase>,
        Add<PlayerMana>, Add<PlayerManaAdd>, Add<PlayerName>, Add<PlayerProfileId>, Add<PlayerRating>, Add<PlayerRotation>, Add<PlayerStats>,
        Add<PointResourceValue>, Add<RestartBattle>, Add<ShadowCopyData>, Add<Speed>, Add<SpeedRuntime>, Add<StopOwnerChangeRequest>,
        Add<UIHighlightData>, Add<UIStateData>, Add<UIStateInteractableData>, Add<UnitMultiselectGroup>, Add<UnitPathIndex>, Add<UnitPerks>,
        Add<UnitSlot>, Add<UnitStats>, Add<UnitUpgradeByTimeLevel>, Add<ActivePlayer>, Add<InitOwner>, Add<NavMeshAgent>, Add<NavMeshAgentPath>,
        Add<NavMeshAgentProperties>, Add<Owner>, Add<OwnerChangedEvent>, Add<Team>, Add<FogOfWarHeight>, Add<FogOfWarRange>,
        Add<FogOfWarRangeRuntime>, Add<FowDataSystem>, Add<RevealObject>, Add<DropZoneData>, Add<DropZoneTimer>, Add<PlayerBuildingsCooldownsOverwrites>,
        Add<PlayerBuildingsDeck>, Add<PlayerBuildingsDeckChanged>, Add<PlayerGotElixir>, Add<PlayerId>, Add<PlayerInitialization>,
        Add<PlayerUnitsDeck>, Add<PlayerUnitsDeckChanged>, Add<PlayerUnitsDeckOverwrites>, Add<AddUnitHealth>, Add<AttackTargets>,
        Add<Orrery.Gameplay.Features.Gameplay.Core.Units.Components.Bounds>, Add<CalculatePathTimer>, Add<CurrentAttackData>, Add<ForcedShaking>,
        Add<IsUnitAttackNow>, Add<IsZoneObject>, Add<UnitAdditionalArmor>, Add<UnitAdditionalHealth>, Add<UnitArmor>, Add<UnitArmorMax>,
        Add<UnitArmorMaxRuntime>, Add<UnitArmorPiercingDamage>, Add<UnitArmorRuntime>, Add<UnitAttackCooldownMultiplier>, Add<UnitAttackLayer>,
        Add<UnitBounds>, Add<UnitCanAttackOnMove>, Add<UnitDamageBehaviour>, Add<UnitDamageMultiplier>, Add<UnitDamageRuntime>, Add<UnitFireCone>,
        Add<UnitFireCooldown>, Add<UnitFireMinRange>, Add<UnitFireRange>, Add<UnitFireRangeRuntime>, Add<UnitFirstFireCooldown>,
        Add<UnitFirstFireCooldownCurrent>, Add<UnitHealth>, Add<UnitHealthMax>, Add<UnitHealthMaxRuntime>, Add<UnitHealthRuntime>,
        Add<UnitHoldEntity>, Add<UnitMovementLayer>, Add<UnitMovementLayerRuntime>, Add<UnitRadius>, Add<UnitSingleDamage>, Add<UnitSize>,
        Add<UnitTypeComponent>, Add<UnitTypeRuntime>, Add<UnitViewSourceApplied>, Add<UnitViewSourceSkin>, Add<ZoneInitialization>,
        Add<BuildingProductionCooldown>, Add<SpawnUnitEvent>, Add<UpgradeUnitEvent>, Add<BulletInitialization>, Add<BulletPreInitialization>,
        Add<BulletTarget>, Add<BulletUnitSource>, Add<LeaderboardsData>, Add<LocationPlayerData>, Add<PlayerTriggerStates>, Add<SwitchesData>,
        Add<TimersData>, Add<StringMessage>, Add<AddMaxMana>, Add<ManaBuildingCostAdditional>, Add<OrderData>, Add<PlayerOrderGroupWait>,
        Add<UnitHasAttackView>, Add<UnitHasMoveToTargetView>, Add<UnitHasMoveView>, Add<UnitHasOrder>, Add<UnitHasOrderGroup>,
        Add<BuildingUpgradeInProgress>, Add<HasManualTarget>, Add<ManualAttackTarget>, Add<AutoAttackRange>, Add<AutoAttackRangeStartPoint>,
        Add<UnitGroup>, Add<UnitUpgradeLevel>, Add<StartGameTimeout>, Add<IsGameOver>, Add<Destroy>, Add<HasAnyInput>, Add<BuildAllGraphs>, Add<HasPathfindingInstance>,
        Add<IsAllGraphsBuilt>, Add<IsPathBuilt>, Add<IsPathfinding>,
        Add<AggressiveAI>, Add<AI>, Add<AIStop>, Add<EffectOnSpawnOnce>, Add<EffectResetLocalPosition>, Add<IsBuildingOnce>, Add<IsDrop>,
        Add<IsEffect>, Add<IsGamePaused>, Add<IsTriggerObject>, Add<IsUnitCatchable>, Add<IsUnitDisoriented>, Add<IsUnitManualMove>,
        Add<IsUnitStunned>, Add<ManaPointProductionDontDestroy>, Add<MultiselectGroupDestroyManual>, Add<UnitBuildRestrictionsRuntime>,
        Add<UnitTypeDestroyed>, Add<UnitUpgradeByTimeLevelsRuntime>, Add<IsActive>, Add<IsActiveForPlayerCommands>, Add<IsPlayerControlled>,
        Add<MistZoneInitialization>, Add<IsCamera>, Add<IsFogOfWarIgnore>, Add<IsFogOfWarObject>, Add<IsDropZone>, Add<IsFlag>, Add<IsInitialUnit>, Add<IsMainZone>,
        Add<IsMap>, Add<IsMistZone>, Add<IsZone>, Add<MapInitialization>, Add<MapInitializationComplete>, Add<IsPlayer>, Add<IsPlayerNeutral>,
        Add<PlayerCreated>, Add<PlayerUnitsDeckOverwritesChanged>, Add<IsBuilding>, Add<IsCustomArmor>, Add<IsUnit>, Add<IsUnitInvincible>,
        Add<IsUnitMelee>, Add<UnitAttackBreak>, Add<UnitAttackOrder>, Add<UnitCanAttack>, Add<UnitCanCatchFlags>, Add<UnitCanCatchZones>,
        Add<UnitCanMove>, Add<UnitDamagable>, Add<UnitHasManualCommand>, Add<UnitInitialization>, Add<UnitIsHealer>, Add<UnitIsHold>,
        Add<UnitIsMoving>, Add<UnitViewSourceRuntime>, Add<IsNewUnitCreated>, Add<IsBulletReflected>, Add<UnitDestroyTrigger>, Add<HideStringMessage>,
        Add<CreateOrderNew>, Add<IsOrder>, Add<AutoAttackRangeDisallow>, Add<FinishBattlePreparing>, Add<IsGameStarted>, Add<IsLooser>, Add<IsWinner>,
        Add<PathfindingInstance>, Add<EffectSound>, Add<IsConvertable>, Add<PlayerAvatar>, Add<MapId>, Add<MistZoneMapData>, Add<ZoneMapData>, Add<DayNightRevealer>,
    ];

    /// <summary>Does nothing the second time. Screens that read templates call it before any battle.</summary>
    public static void InitTypeId()
    {
        AddOns.Initialize();
        foreach (var add in templateComponents)
            add();
        foreach (var add in stateComponents)
            add();
    }

    static void Add<T>() where T : struct, IComponentBase => WorldUtilities.GetAllComponentTypeId<T>();
}
