namespace Hollin;

/// <summary>A shader with its values and draw state. Materials are compared by reference, and renderers can share them.</summary>
public sealed class Material(string name, Shader shader, DrawState state) : IAsset
{
    static int lastNumber;

    internal readonly int number = ++lastNumber;

    public string name { get; } = name;
    public Shader shader { get; set; } = shader;
    public DrawState state { get; set; } = state;
    public ShaderValues values { get; } = new();

    /// <summary>Transparent materials are drawn after the opaque ones, from far to near.</summary>
    public bool isTransparent => state.blend != BlendMode.Opaque;

    /// <summary>Creates an independent copy with the same name and shader.</summary>
    public Material Clone()
    {
        var copy = new Material(name, shader, state);
        values.CopyTo(copy.values);
        return copy;
    }
}
