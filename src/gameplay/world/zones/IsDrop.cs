namespace Orrery.Gameplay;

public struct IsDrop : IStructComponent;
