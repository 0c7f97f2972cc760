namespace Hollin.Modelling;

/// <summary>
/// What a part of a model is covered with. A file names a paint of <c>models/paints.json</c>, or writes one out.
/// </summary>
public sealed class Paint
{
    /// <summary>Own colour; where the side's colour lies on top, only its brightness counts.</summary>
    public Color color = new(0.8f, 0.8f, 0.8f);

    /// <summary>How much of the owner's colour covers it, 0 to 1.</summary>
    public float side;

    /// <summary>Light of its own, 0 to 1.</summary>
    public float glow;

    /// <summary>Strength of the sun's reflection, 0 to 1.</summary>
    public float gloss;
}
