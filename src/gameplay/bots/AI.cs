namespace Orrery.Gameplay;

/// <summary>A bot plays this player.</summary>
public struct AI : IStructComponent;

/// <summary>The bot rests.</summary>
public struct AIStop : IStructComponent;
