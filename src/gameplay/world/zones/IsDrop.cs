using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsDrop : IStructComponent;
