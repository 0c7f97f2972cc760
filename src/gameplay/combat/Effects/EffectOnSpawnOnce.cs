namespace Orrery.Gameplay;

/// <summary>The bullet has shown its first effect.</summary>
public struct EffectOnSpawnOnce : IStructComponent;
