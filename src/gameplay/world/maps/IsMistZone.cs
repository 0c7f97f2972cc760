using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsMistZone : IStructComponent;
