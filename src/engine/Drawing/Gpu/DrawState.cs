namespace Hollin;

public enum BlendMode
{
    /// <summary>Replaces the existing colour.</summary>
    Opaque,

    /// <summary>The colour is already multiplied by its alpha. With alpha 0 it adds light.</summary>
    Premultiplied,

    /// <summary>Blends an ordinary colour by its alpha.</summary>
    Alpha,

    /// <summary>Adds all four channels.</summary>
    Add,

    /// <summary>Multiplies the existing colour.</summary>
    Multiply,
}

public enum CullMode
{
    None,
    Back,
    Front,
}

/// <summary>How a draw call blends with the picture and uses its depth. Passed with each call, so no state is left over from the previous one.</summary>
public readonly record struct DrawState(
    BlendMode blend = BlendMode.Opaque,
    bool depthTest = true,
    bool depthWrite = true,
    CullMode cull = CullMode.Back,
    bool colorWrite = true
)
{
    public static readonly DrawState opaque = new(BlendMode.Opaque);

    /// <summary>Hidden by closer objects, but hides nothing itself.</summary>
    public static readonly DrawState transparent = new(BlendMode.Premultiplied, depthWrite: false, cull: CullMode.None);

    /// <summary>Drawn over everything, in the order of the calls.</summary>
    public static readonly DrawState overlay = new(BlendMode.Premultiplied, depthTest: false, depthWrite: false, cull: CullMode.None);
}
