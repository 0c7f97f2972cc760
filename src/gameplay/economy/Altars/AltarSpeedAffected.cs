using Loam.ECS;

namespace Orrery.Gameplay;

public struct AltarSpeedAffected : IStructComponent;
