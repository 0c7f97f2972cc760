using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsPlayer : IStructComponent;
