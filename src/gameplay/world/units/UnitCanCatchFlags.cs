using Loam.ECS;

namespace Orrery.Gameplay;

public struct UnitCanCatchFlags : IStructComponent;
