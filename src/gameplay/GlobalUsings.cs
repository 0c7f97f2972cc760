global using Hollin;
global using Loam.ECS.Essentials.Destroy.Components;
global using Loam.ECS.Essentials.Input;
global using Loam.ECS.Pathfinding;
global using Loam.ECS.Pathfinding.Features;
global using Loam.ECS.Pathfinding.Features.PathfindingFlowField.Components;
global using Loam.ECS.Transform;
global using Orrery.Gameplay;
