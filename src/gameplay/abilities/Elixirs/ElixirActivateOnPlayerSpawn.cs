namespace Orrery.Gameplay;

/// <summary>Activates the elixir once, when the player has chosen it.</summary>
public struct ElixirActivateOnPlayerSpawn : IComponentStatic;
