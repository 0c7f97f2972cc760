namespace Orrery.Gameplay;

public struct ElixirActivateOnUnitSpawn : IComponentStatic;
