using Loam.ECS;

namespace Orrery.Gameplay;

// When an elixir acts.

/// <summary>Work on a building begins.</summary>
public struct ElixirActivateOnBuildingSpawn : IComponentStatic;
