namespace Orrery.Gameplay;

/// <summary>Activates the elixir when the construction of a building starts.</summary>
public struct ElixirActivateOnBuildingSpawn : IComponentStatic;
