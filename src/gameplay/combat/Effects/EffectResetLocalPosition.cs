using Loam.ECS;

namespace Orrery.Gameplay;

public struct EffectResetLocalPosition : IStructComponent;
