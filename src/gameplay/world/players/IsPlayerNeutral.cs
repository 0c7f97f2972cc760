using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsPlayerNeutral : IStructComponent;
