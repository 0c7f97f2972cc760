global using Hollin;
global using Loam.ECS.Essentials.Destroy.Components;
global using Loam.ECS.Essentials.Input;
global using Loam.ECS.Pathfinding;
global using Loam.ECS.Pathfinding.Features;
global using Loam.ECS.Pathfinding.Features.PathfindingFlowField.Components;
global using Loam.ECS.Transform;
global using Orrery.Common;
global using Orrery.Gameplay.Common.Aspects;
global using Orrery.Gameplay.Common.Components;
global using Orrery.Gameplay.Common.Utils;
global using Orrery.Gameplay.Components;
global using Orrery.Gameplay.Features.Gameplay.Core.FogOfWar.Components;
global using Orrery.Gameplay.Features.Gameplay.Core.Maps.Components;
global using Orrery.Gameplay.Features.Gameplay.Core.Players.Components;
global using Orrery.Gameplay.Features.Gameplay.Core.Units.Components;
global using Orrery.Gameplay.Features.Gameplay.Core.Zones.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.AutoDamage.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.AutoDestroyOnAttack.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.AutoHitZone.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.BuildingCooldown.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.BuildUnit.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.Bullets.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.BulletsMultipleTargets.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.MapTriggers.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.PlayerCapacity.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.PlayerMana.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.PlayerOrders.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.PlayerUpgradeBuilding.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.ResourcesPopupEffect.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitAttack.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitAutoAttack.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitDestroy.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitGlobalUpgrades.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitGroups.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitHealthShowDelta.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitHitOnDestroy.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitMoveOnHit.Components;
global using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitUpgrades.Components;
global using Orrery.Gameplay.Features.LowLevel.StartGameTimeout.Components;
global using Orrery.Gameplay.Features.LowLevel.StartUp.Components;

// Names that stand for two things. In battles a game time is the match clock, and bounds are a box.
global using GameTime = Orrery.Gameplay.Common.Components.GameTime;
global using Bounds = Hollin.Bounds;

// Two things are called UnitType. The plain name is the id; the component has this one.
global using UnitType = Orrery.Common.UnitType;
global using UnitTypeComponent = Orrery.Gameplay.Features.Gameplay.Core.Units.Components.UnitType;
