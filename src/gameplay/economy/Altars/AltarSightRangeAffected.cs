using Loam.ECS;

namespace Orrery.Gameplay;

public struct AltarSightRangeAffected : IStructComponent;
