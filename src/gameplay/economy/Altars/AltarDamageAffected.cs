using Loam.ECS;

namespace Orrery.Gameplay;

public struct AltarDamageAffected : IStructComponent;
