namespace Hollin;

/// <summary>A script that draws its object for every camera that sees its layer.</summary>
public abstract class Renderer : Scenescript
{
    static int lastNumber;

    internal readonly int number = ++lastNumber;
    internal int listIndex = -1;
    ShaderValues? ownValues;

    /// <summary>Shared with other renderers; null stands for the renderer's usual one.</summary>
    public Material? material { get; set; }

    /// <summary>Among transparent renderers lower ones are drawn first, whatever their distance.</summary>
    public int sortingOrder { get; set; }

    public Color color { get; set; } = Color.white;

    /// <summary>Values for this renderer alone, over those of the material.</summary>
    public ShaderValues values => ownValues ??= new ShaderValues();

    protected internal ShaderValues? valuesOrNone => ownValues is { isEmpty: false } ? ownValues : null;

    protected internal virtual Material? usualMaterial => null;

    /// <summary>Transparent renderers are drawn after the others, far to near.</summary>
    protected internal virtual bool isTransparent => (material ?? usualMaterial)?.isTransparent ?? true;

    /// <summary>Brings neighbours that can be drawn together next to each other.</summary>
    protected internal virtual int groupNumber => 0;

    /// <summary>A ball around all that is drawn.</summary>
    protected internal abstract void GetReach(out float3 center, out float radius);

    protected internal abstract void Draw(DrawContext context);

    protected internal override void OnEnabled() => Engine.current.drawing.Add(this);

    protected internal override void OnDisabled() => Engine.current.drawing.Remove(this);
}
