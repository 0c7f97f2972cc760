namespace Hollin.Look;

/// <summary>What of a figure is drawn.</summary>
enum FigurePart
{
    Whole,

    /// <summary>What stands like a wall, whatever the hour and the mood.</summary>
    Still,

    /// <summary>All else.</summary>
    Moving,

    /// <summary>What makes its shadow.</summary>
    Outline,
}
