namespace Hollin;

/// <summary>
/// Materials for meshes with <see cref="MeshVertex"/>. Your own shaders can start with <see cref="vertexHead"/>: <c>transform</c> is the object's
/// transform, <c>tint</c> its colour.
/// </summary>
public sealed class StandardMaterials
{
    public const string vertexHead = """
        #version 330
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec3 normal;
        layout(location = 2) in vec2 corner;
        layout(location = 3) in vec4 color;
        layout(location = 6) in vec4 rowX;
        layout(location = 7) in vec4 rowY;
        layout(location = 8) in vec4 rowZ;
        layout(location = 9) in vec4 tint;
        uniform mat4 viewProjection;
        vec3 toWorld(vec3 p) { vec4 q = vec4(p, 1.0); return vec3(dot(rowX, q), dot(rowY, q), dot(rowZ, q)); }
        vec3 turn(vec3 n) { return normalize(vec3(dot(rowX.xyz, n), dot(rowY.xyz, n), dot(rowZ.xyz, n))); }

        """;

    const string unlitVertex =
        vertexHead
        + """
            out vec4 shade; out vec2 uv;
            void main() { shade = color * tint; uv = corner; gl_Position = viewProjection * vec4(toWorld(position), 1.0); }
            """;

    // Colours are squared when they are read and converted back by a square root, as in the rest of the picture.
    const string litVertex =
        vertexHead
        + """
            uniform vec3 toSun = vec3(-0.706, 0.706, 0.062), sun = vec3(1.30, 1.07, 0.80), sky = vec3(0.36, 0.45, 0.63), ground = vec3(0.30, 0.24, 0.25);
            out vec4 shade; out vec2 uv;
            void main()
            {
                vec3 n = turn(normal);
                vec3 light = mix(ground, sky, n.y * 0.5 + 0.5) + sun * clamp(dot(n, toSun) * 0.9 + 0.22, 0.0, 1.0);
                vec4 c = color * tint;
                shade = vec4(sqrt(c.rgb * c.rgb * light), c.a);
                uv = corner;
                gl_Position = viewProjection * vec4(toWorld(position), 1.0);
            }
            """;

    const string plainFragment = """
        #version 330
        in vec4 shade; in vec2 uv; out vec4 result;
        void main() { result = shade; }
        """;

    const string texturedFragment = """
        #version 330
        in vec4 shade; in vec2 uv; out vec4 result;
        uniform sampler2D picture;
        void main() { result = shade * texture(picture, uv); }
        """;

    /// <summary>Vertex colour multiplied by the renderer's colour.</summary>
    public Material unlit => field ??= new("unlit", new Shader("unlit", unlitVertex, plainFragment), DrawState.opaque);

    /// <summary>Like <see cref="unlit"/>, with daylight.</summary>
    public Material lit => field ??= new("lit", new Shader("lit", litVertex, plainFragment), DrawState.opaque);

    /// <summary>Clone it and set the texture "picture".</summary>
    public Material textured => field ??= new("textured", new Shader("textured", litVertex, texturedFragment), DrawState.opaque);
}
