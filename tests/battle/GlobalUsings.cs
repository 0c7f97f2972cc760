global using Loam.ECS;
global using Loam.ECS.Transform;
global using Orrery.Gameplay;
