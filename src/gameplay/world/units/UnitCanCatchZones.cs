using Loam.ECS;

namespace Orrery.Gameplay;

public struct UnitCanCatchZones : IStructComponent;
