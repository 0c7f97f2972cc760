using Loam.ECS;

namespace Orrery.Gameplay;

public struct UnitIsHealer : IStructComponent;
