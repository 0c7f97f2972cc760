namespace Hollin;

public enum VertexFormat
{
    Float1,
    Float2,
    Float3,
    Float4,

    /// <summary>Four bytes that the shader reads as 0 to 1.</summary>
    Byte4,
}

/// <param name="location">As in the shader: <c>layout(location = N) in ...</c>.</param>
public readonly record struct VertexAttribute(int location, VertexFormat format)
{
    public int components => format == VertexFormat.Byte4 ? 4 : (int)format + 1;
    public int bytes => format == VertexFormat.Byte4 ? 4 : components * 4;
}

/// <summary>What a vertex, or an instance, is made of: the fields of its struct in their order, without gaps.</summary>
public sealed class VertexLayout(params VertexAttribute[] attributes)
{
    /// <summary>Takes locations in turn, from the given one.</summary>
    public static VertexLayout From(int firstLocation, params VertexFormat[] formats) =>
        new([.. formats.Select((f, i) => new VertexAttribute(firstLocation + i, f))]);

    public VertexAttribute[] attributes { get; } = attributes;

    /// <summary>Bytes from one vertex to the next.</summary>
    public int stride { get; } = attributes.Sum(static a => a.bytes);
}
