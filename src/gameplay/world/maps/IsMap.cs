using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsMap : IStructComponent;
