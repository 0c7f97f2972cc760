using Hollin;

namespace Client;

/// <param name="scene">Nothing opens the game itself.</param>
/// <param name="frames">0 runs until the window is closed.</param>
sealed record ClientOptions(string? scene, int2 size, int frames, string? screenshot, string? dataFolder);
