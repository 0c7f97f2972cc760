namespace Orrery.Gameplay;

public struct IsDropZone : IStructComponent;
