namespace Orrery.Gameplay;

/// <summary>A person plays this player.</summary>
public struct IsPlayerControlled : IStructComponent;
