namespace Orrery.Gameplay;

/// <summary>A human controls this player.</summary>
public struct IsPlayerControlled : IStructComponent;
