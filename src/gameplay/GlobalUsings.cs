global using Hollin;
global using Loam.ECS;
global using Loam.ECS.Pathfinding;
global using Orrery.Gameplay;
