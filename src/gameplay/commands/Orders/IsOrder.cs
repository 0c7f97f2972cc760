using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsOrder : IStructComponent;
