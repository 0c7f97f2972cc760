namespace Orrery.Gameplay;

/// <summary>A fighter comes, or has stood on the map when its player chose.</summary>
public struct ElixirActivateOnUnitSpawn : IComponentStatic;
