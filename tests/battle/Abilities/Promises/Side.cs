namespace Orrery.Tests.Abilities;

/// <summary>A fighter's owner, perks and skills.</summary>
sealed record Side(int player, int[] perks, bool hasSkills = true);
