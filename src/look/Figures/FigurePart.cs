namespace Hollin.Look;

/// <summary>Parts of a figure to draw.</summary>
enum FigurePart
{
    Whole,

    /// <summary>Parts that never change.</summary>
    Still,

    /// <summary>All other parts.</summary>
    Moving,

    /// <summary>Parts that cast its shadow.</summary>
    Outline,
}
