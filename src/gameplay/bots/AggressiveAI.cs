using Loam.ECS;

namespace Orrery.Gameplay;

public struct AggressiveAI : IStructComponent;
