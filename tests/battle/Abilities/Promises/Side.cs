namespace Orrery.Tests.Abilities;

/// <summary>Whose a fighter is, and what he brings along.</summary>
sealed record Side(int player, int[] perks, bool hasSkills = true);
