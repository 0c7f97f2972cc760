using Hollin;

namespace Client;

/// <param name="scene">Null opens the game itself.</param>
/// <param name="size">Null takes that of the last time.</param>
/// <param name="frames">0 runs until the window is closed.</param>
/// <param name="isOpen">The own backend serves other machines too.</param>
/// <param name="server">Another machine's or program's backend; null starts an own one.</param>
/// <param name="presses">What the buttons say that are pressed without a player, in their order.</param>
/// <param name="until">Name of the screen on which the program ends.</param>
/// <param name="link">The address that has opened the game.</param>
sealed record ClientOptions(
    string? scene,
    int2? size,
    int frames,
    string? screenshot,
    string? dataFolder,
    Uri? server,
    bool isOpen,
    string[] presses,
    string? until,
    string? link
);
