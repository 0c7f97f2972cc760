using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Made by a map trigger.</summary>
public struct IsTriggerObject : IStructComponent;
