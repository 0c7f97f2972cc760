namespace Hollin.Modelling;

/// <summary>The paints that model files may name.</summary>
public sealed class PaintBox : ConfigAsset
{
    public required Dictionary<string, Paint> paints = [];
}
