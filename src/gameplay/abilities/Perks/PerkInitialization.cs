namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the unit has just got its perks.</summary>
public struct PerkInitialization : IStructComponent;
