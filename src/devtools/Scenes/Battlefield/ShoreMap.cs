using Hollin;
using Hollin.Look;

namespace Orrery.Console;

/// <summary>An invented battle map for two sides; the eastern half is the western one turned round.</summary>
static class ShoreMap
{
    const string kinds = ".=,~#^";

    static readonly GroundKind[] meanings = [GroundKind.Sand, GroundKind.Paving, GroundKind.Kelp, GroundKind.Pool, GroundKind.Basalt, GroundKind.Coral];

    // North is up.
    static readonly string[] west =
    [
        "########^^....####~~",
        "#######^.......###~~",
        "####^^....,,,....#~~",
        "###^.....,,,,......~",
        "##^....====.........",
        "##.....=..==========",
        "#^.....=.....,,.....",
        "#......=....,,,,.^..",
        "#.....===...,,..#^..",
        "^.....====......=...",
        "^.....==============",
        "#.....===.......=...",
        "#......==..^^...==..",
        "#^.....=...##^...=..",
        "##.....==.^#....====",
        "##^.....=======.=...",
        "###^....,,.....~~.,,",
        "####^..,,,,...~~~~,,",
        "######^^,,....~~~~..",
        "########^^....^~~###",
    ];

    public static GroundMap Create()
    {
        int width = west[0].Length * 2, height = west.Length;
        var map = new GroundMap(width, height, 5f);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                map[x, y] = meanings[kinds.IndexOf(x < width / 2 ? west[height - 1 - y][x] : west[y][width - 1 - x])];
        return map;
    }
}
