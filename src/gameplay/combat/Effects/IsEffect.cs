using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsEffect : IStructComponent;
