namespace Orrery.Gameplay;

/// <summary>Once, when the player has chosen.</summary>
public struct ElixirActivateOnPlayerSpawn : IComponentStatic;
