namespace Hollin;

public enum BlendMode
{
    /// <summary>Replaces what is there.</summary>
    Opaque,

    /// <summary>Colour already multiplied by its alpha; alpha 0 adds light.</summary>
    Premultiplied,

    /// <summary>Plain colour, mixed by its alpha.</summary>
    Alpha,

    /// <summary>Adds all four channels.</summary>
    Add,

    /// <summary>Multiplies what is there by the colour.</summary>
    Multiply,
}

public enum CullMode
{
    None,
    Back,
    Front,
}

/// <summary>How a draw call meets the picture. Passed with each call, so nothing is left over from the one before.</summary>
public readonly record struct DrawState(
    BlendMode blend = BlendMode.Opaque,
    bool depthTest = true,
    bool depthWrite = true,
    CullMode cull = CullMode.Back,
    bool colorWrite = true
)
{
    public static readonly DrawState opaque = new(BlendMode.Opaque);

    /// <summary>Hidden by what stands before it, hides nothing itself.</summary>
    public static readonly DrawState transparent = new(BlendMode.Premultiplied, depthWrite: false, cull: CullMode.None);

    /// <summary>Over everything, in the order of the calls.</summary>
    public static readonly DrawState overlay = new(BlendMode.Premultiplied, depthTest: false, depthWrite: false, cull: CullMode.None);
}
