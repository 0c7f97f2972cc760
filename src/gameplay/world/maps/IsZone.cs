using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsZone : IStructComponent;
