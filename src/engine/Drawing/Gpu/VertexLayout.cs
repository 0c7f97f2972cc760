namespace Hollin;

public enum VertexFormat
{
    Float1,
    Float2,
    Float3,
    Float4,

    /// <summary>Four bytes that shaders read as numbers from 0 to 1.</summary>
    Byte4,
}

/// <param name="location">The location in the shader: <c>layout(location = N) in ...</c>.</param>
public readonly record struct VertexAttribute(int location, VertexFormat format)
{
    public int components => format == VertexFormat.Byte4 ? 4 : (int)format + 1;
    public int bytes => format == VertexFormat.Byte4 ? 4 : components * 4;
}

/// <summary>The fields of a vertex or instance: those of its struct in their order, without gaps.</summary>
public sealed class VertexLayout(params VertexAttribute[] attributes)
{
    /// <summary>Numbers the locations consecutively, starting with the given one.</summary>
    public static VertexLayout From(int firstLocation, params VertexFormat[] formats) =>
        new([.. formats.Select((f, i) => new VertexAttribute(firstLocation + i, f))]);

    public VertexAttribute[] attributes { get; } = attributes;

    /// <summary>Distance between two vertices in bytes.</summary>
    public int stride { get; } = attributes.Sum(static a => a.bytes);
}
