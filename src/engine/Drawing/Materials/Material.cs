namespace Hollin;

/// <summary>A shader with its values and the way it meets the picture. Compares by identity; renderers may share one.</summary>
public sealed class Material(string name, Shader shader, DrawState state) : IAsset
{
    static int lastNumber;

    internal readonly int number = ++lastNumber;

    public string name { get; } = name;
    public Shader shader { get; set; } = shader;
    public DrawState state { get; set; } = state;
    public ShaderValues values { get; } = new();

    /// <summary>Drawn after the opaque ones, far to near.</summary>
    public bool isTransparent => state.blend != BlendMode.Opaque;

    /// <summary>An independent copy with the same name and shader.</summary>
    public Material Clone()
    {
        var copy = new Material(name, shader, state);
        values.CopyTo(copy.values);
        return copy;
    }
}
