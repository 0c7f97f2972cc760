namespace Hollin;

public enum BufferKind
{
    Vertices,
    Indices,
}

/// <summary>A sampler's value is the place of its texture in <see cref="Shader.textures"/>.</summary>
public enum UniformType
{
    Float,
    Float2,
    Float3,
    Float4,
    Int,
    Matrix,
    Sampler,
}

/// <summary>
/// The drawing device: the window's, or one without a picture. Make resources through their classes
/// (<see cref="Texture"/>, <see cref="RenderTarget"/>, <see cref="Mesh"/>, <see cref="VertexBuffer"/>,
/// <see cref="Shader"/>), then draw with <see cref="SetTarget"/>, <see cref="Clear"/> and <see cref="Draw"/>.
/// Main thread only.
/// </summary>
public interface IGpu
{
    /// <summary>The window's picture in real pixels.</summary>
    int2 screenSize { get; }

    /// <summary>The processor draws: each pixel costs, and the window's picture is best put together in a target of its own.</summary>
    bool isSoftware { get; }

    /// <summary>Copies an upside-down target of the window's size to the window.</summary>
    void ShowSheet(RenderTarget sheet);

    /// <summary>What follows goes there, over its whole size; null stands for the window.</summary>
    void SetTarget(RenderTarget? target);

    /// <summary>Limits drawing to a part of the target, in pixels from its lower left corner.</summary>
    void SetViewport(int x, int y, int width, int height);

    /// <summary>Cuts off what lies outside, in pixels from the target's upper left corner. Null, and any new target, lifts it.</summary>
    void SetClip(Rect? pixels);

    /// <summary>Fills the target's colour, and its depth with "far". The colour's alpha is written as it stands.</summary>
    void Clear(Color color);

    /// <summary>Fills the depth alone.</summary>
    void ClearDepth();

    /// <summary>Copies colour and depth to the same place of another target of the same size. Afterwards that one is drawn into.</summary>
    /// <param name="pixels">From the upper left corner; those on its edge are copied whole.</param>
    void Copy(RenderTarget from, RenderTarget into, Rect pixels);

    /// <summary>Draws a mesh, or a part of it.</summary>
    void Draw(Shader shader, Mesh mesh, in DrawState state, int first = 0, int count = -1);

    /// <summary>Draws a mesh many times; the shader reads the instance's fields by the locations of the buffer's layout.</summary>
    void DrawInstances(Shader shader, Mesh mesh, VertexBuffer instances, in DrawState state, int first = 0, int count = -1);

    /// <summary>The window's picture without its alpha. Only between the frame's drawing and the moment at which it is shown.</summary>
    Picture ReadScreen();

    /// <summary>Waits until all that was asked for so far has been drawn: for measurements only.</summary>
    void Finish();

    uint CreateTexture(Texture texture, ReadOnlySpan<byte> pixels);
    void WriteTexture(Texture texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);
    void ReadTexture(Texture texture, Span<byte> pixels);
    void DeleteTexture(Texture texture);
    uint CreateTarget(RenderTarget target);
    void DeleteTarget(RenderTarget target);
    uint CreateBuffer(BufferKind kind, int bytes);
    void WriteBuffer(uint buffer, BufferKind kind, ReadOnlySpan<byte> data);
    void DeleteBuffer(uint buffer);
    void ForgetMesh(Mesh mesh);
    uint CreateShader(string name, string vertexSource, string fragmentSource);
    int FindUniform(Shader shader, string name);
    void SetUniform(Shader shader, int location, UniformType type, ReadOnlySpan<byte> values, int count);
    void DeleteShader(Shader shader);
}
