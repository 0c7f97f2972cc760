namespace Orrery.Gameplay;

public struct IsMistZone : IStructComponent;
