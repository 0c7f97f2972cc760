using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsDropZone : IStructComponent;
