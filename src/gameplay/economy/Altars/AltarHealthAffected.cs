using Loam.ECS;

namespace Orrery.Gameplay;

public struct AltarHealthAffected : IStructComponent;
