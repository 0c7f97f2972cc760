namespace Hollin;

/// <summary>Draws its object for every camera that sees its layer.</summary>
public abstract class Renderer : Scenescript
{
    static int lastNumber;

    internal readonly int number = ++lastNumber;
    internal int listIndex = -1;
    ShaderValues? ownValues;

    /// <summary>Can be shared with other renderers; null for the renderer's default.</summary>
    public Material? material { get; set; }

    /// <summary>Transparent renderers with a lower order are drawn first, whatever their distance.</summary>
    public int sortingOrder { get; set; }

    public Color color { get; set; } = Color.white;

    /// <summary>Values for this renderer only. They override those of the material.</summary>
    public ShaderValues values => ownValues ??= new ShaderValues();

    protected internal ShaderValues? valuesOrNone => ownValues is { isEmpty: false } ? ownValues : null;

    protected internal virtual Material? defaultMaterial => null;

    /// <summary>Transparent renderers are drawn after the others, from far to near.</summary>
    protected internal virtual bool isTransparent => (material ?? defaultMaterial)?.isTransparent ?? true;

    /// <summary>Renderers with the same number are drawn after each other, so that they can share a call.</summary>
    protected internal virtual int groupNumber => 0;

    /// <summary>A sphere that contains everything the renderer draws.</summary>
    protected internal abstract void GetReach(out float3 center, out float radius);

    protected internal abstract void Draw(DrawContext context);

    protected internal override void OnEnabled() => Engine.current.drawing.Add(this);

    protected internal override void OnDisabled() => Engine.current.drawing.Remove(this);
}
