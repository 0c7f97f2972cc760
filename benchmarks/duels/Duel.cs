namespace Orrery.Benchmarks.Duels;

/// <summary>Two armies for the same mana, once.</summary>
/// <param name="one">The fighters that the first side calls, a card each.</param>
/// <param name="ground">A map's name, or <see cref="open"/>.</param>
/// <param name="seed">Also chooses the place.</param>
/// <param name="isClose">They meet each other when it is too late for shooters to keep away.</param>
/// <param name="hasSkills">False for fighters who can only fight.</param>
sealed record Duel(int[] one, int[] other, string ground, int seed, bool isClose = false, bool hasSkills = true)
{
    public const string open = "";
}

/// <param name="balance">What is left of the first side in percent, less what is left of the other one.</param>
/// <param name="fault">Why there is no balance.</param>
sealed record DuelReport(float balance, string? fault = null);
