namespace Orrery.Gameplay;

/// <summary>Activates the elixir for each new fighter, and for those that were on the map before the player chose it.</summary>
public struct ElixirActivateOnUnitSpawn : IComponentStatic;
