namespace Cindermoor.Interop;

/// <summary>How strong a card's rarity makes its fighters.</summary>
public static class RarityPower
{
    /// <summary>The strength that players see: 100 for basic and common cards, 150 for the rarest.</summary>
    public static int Of(Rarity rarity) => 90 + 10 * Math.Max(1, (int)rarity);

    /// <summary>The factor for health and for damage. Both count in a fight, so each is the square root of the strength.</summary>
    public static float StrengthOf(Rarity rarity) => MathF.Sqrt(Of(rarity) / 100f);
}
