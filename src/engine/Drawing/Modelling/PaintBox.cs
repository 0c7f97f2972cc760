namespace Hollin.Modelling;

/// <summary>The named paints for model files.</summary>
public sealed class PaintBox : ConfigAsset
{
    public required Dictionary<string, Paint> paints = [];
}
