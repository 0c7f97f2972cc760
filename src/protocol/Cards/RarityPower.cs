namespace Cindermoor.Interop;

/// <summary>How strong a card's rarity makes its fighters.</summary>
public static class RarityPower
{
    /// <summary>As players read it: 100 for basic and common cards, 150 for the rarest.</summary>
    public static int Of(Rarity rarity) => 90 + 10 * Math.Max(1, (int)rarity);

    /// <summary>What health and damage are multiplied by. Both count in a fight, so that each grows by the root.</summary>
    public static float StrengthOf(Rarity rarity) => MathF.Sqrt(Of(rarity) / 100f);
}
