namespace Orrery.Gameplay;

public struct IsMap : IStructComponent;
