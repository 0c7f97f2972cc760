using Loam.ECS;

namespace Orrery.Gameplay;

public struct ElixirActivateOnUnitSpawn : IComponentStatic;
