using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsFlag : IStructComponent;
