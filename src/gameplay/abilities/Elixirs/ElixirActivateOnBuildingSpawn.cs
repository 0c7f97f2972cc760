namespace Orrery.Gameplay;

/// <summary>Work on a building begins.</summary>
public struct ElixirActivateOnBuildingSpawn : IComponentStatic;
