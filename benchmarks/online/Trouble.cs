namespace Orrery.Benchmarks.Online;

/// <summary>What can befall a match. It always befalls the first of its two players, and the other one shall have the victory.</summary>
enum Trouble
{
    None,

    /// <summary>He does nothing, and his hall falls.</summary>
    Hall,

    /// <summary>His line carries nothing for a while, without being broken.</summary>
    Silence,

    /// <summary>The same for 3 and then for 10 seconds. The match goes on, and none of his orders is lost. At its end he gives up.</summary>
    Breaks,

    /// <summary>His game stands still for a while.</summary>
    Freeze,

    /// <summary>The server ends and starts again. Nobody wins.</summary>
    Restart,

    /// <summary>He says that he has won.</summary>
    Lie,
}
