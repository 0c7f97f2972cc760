namespace Backend.Rules;

/// <summary>What the server draws from. A benchmark puts numbers of its own here, to live the same year twice.</summary>
internal static class Dice
{
    public static Random Random { get; set; } = Random.Shared;
}
