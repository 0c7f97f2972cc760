namespace Orrery.Gameplay;

/// <summary>The bullet's first effect has already been shown.</summary>
public struct EffectOnSpawnOnce : IStructComponent;
