namespace Orrery.Gameplay;

public struct EffectResetLocalPosition : IStructComponent;
