using System.Runtime.InteropServices;

namespace Hollin;

/// <summary>
/// A GLSL 3.30 program. Values are kept until they are set again. Names that the program doesn't use are ignored, so that the same code can set the values
/// of several programs. Main thread only.
/// </summary>
public sealed class Shader : IDisposable
{
    public const int maxTextures = 12;

    readonly IGpu gpu = Engine.current.gpu;
    readonly Dictionary<string, int> locations = new(StringComparer.Ordinal);
    readonly List<int> samplers = [];
    readonly Texture?[] bound = new Texture?[maxTextures];

    /// <exception cref="InvalidDataException">The source doesn't compile. The message contains the compiler's output.</exception>
    public Shader(string name, string vertexSource, string fragmentSource)
    {
        this.name = name;
        id = gpu.CreateShader(name, vertexSource, fragmentSource);
    }

    public string name { get; }
    public uint id { get; private set; }

    /// <summary>The textures of the program, by texture unit.</summary>
    public ReadOnlySpan<Texture?> textures => bound.AsSpan(0, samplers.Count);

    public bool Has(string uniform) => Find(uniform) >= 0;

    public void Set(string uniform, float value) => Write(uniform, UniformType.Float, new ReadOnlySpan<float>(in value));

    public void Set(string uniform, int value) => Write(uniform, UniformType.Int, new ReadOnlySpan<int>(in value));

    public void Set(string uniform, float2 value) => Write(uniform, UniformType.Float2, new ReadOnlySpan<float2>(in value));

    public void Set(string uniform, float3 value) => Write(uniform, UniformType.Float3, new ReadOnlySpan<float3>(in value));

    public void Set(string uniform, float4 value) => Write(uniform, UniformType.Float4, new ReadOnlySpan<float4>(in value));

    public void Set(string uniform, Color value) => Set(uniform, new float4(value.r, value.g, value.b, value.a));

    public void Set(string uniform, in float4x4 value) => Write(uniform, UniformType.Matrix, new ReadOnlySpan<float4x4>(in value));

    /// <summary>Fills an array from its first element.</summary>
    public void Set(string uniform, ReadOnlySpan<float> values) => Write(uniform, UniformType.Float, values);

    /// <inheritdoc cref="Set(string, ReadOnlySpan{float})"/>
    public void Set(string uniform, ReadOnlySpan<float3> values) => Write(uniform, UniformType.Float3, values);

    /// <inheritdoc cref="Set(string, ReadOnlySpan{float})"/>
    public void Set(string uniform, ReadOnlySpan<float4> values) => Write(uniform, UniformType.Float4, values);

    /// <summary>The texture must exist as long as the program draws with it.</summary>
    public void Set(string uniform, Texture texture)
    {
        int location = Find(uniform);
        if (location < 0)
            return;
        int unit = samplers.IndexOf(location);
        if (unit < 0)
        {
            if (samplers.Count == maxTextures)
                throw new InvalidOperationException($"Shader \"{name}\" reads more than {maxTextures} textures.");
            unit = samplers.Count;
            samplers.Add(location);
            gpu.SetUniform(this, location, UniformType.Sampler, MemoryMarshal.AsBytes(new ReadOnlySpan<int>(in unit)), 1);
        }
        bound[unit] = texture;
    }

    public void Dispose()
    {
        if (id != 0)
            gpu.DeleteShader(this);
        id = 0;
    }

    void Write<T>(string uniform, UniformType type, ReadOnlySpan<T> values)
        where T : unmanaged
    {
        int location = Find(uniform);
        if (location >= 0)
            gpu.SetUniform(this, location, type, MemoryMarshal.AsBytes(values), values.Length);
    }

    int Find(string uniform)
    {
        if (!locations.TryGetValue(uniform, out int location))
            locations[uniform] = location = gpu.FindUniform(this, uniform);
        return location;
    }
}
