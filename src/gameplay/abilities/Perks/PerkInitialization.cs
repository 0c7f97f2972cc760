namespace Orrery.Gameplay;

/// <summary>Event of one tick: the unit has just got its perks.</summary>
public struct PerkInitialization : IStructComponent;
