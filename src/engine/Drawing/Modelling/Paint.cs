namespace Hollin.Modelling;

/// <summary>The surface of a model's part. Files can use the name of a paint in <c>models/paints.json</c> or define their own.</summary>
public sealed class Paint
{
    /// <summary>The paint's colour. Where the owner's colour covers it, only its brightness counts.</summary>
    public Color color = new(0.8f, 0.8f, 0.8f);

    /// <summary>Opacity of the owner's colour, from 0 to 1.</summary>
    public float side;

    /// <summary>Strength of the paint's own light, from 0 to 1.</summary>
    public float glow;

    /// <summary>Strength of the sun's reflection, from 0 to 1.</summary>
    public float gloss;
}
