using Orbek;

namespace Orrery.App;

/// <summary>The player's settings, and the link that started the game.</summary>
sealed class BootloadableApp : IBootloadable
{
    public Task LoadAsync() => App.OnGameLoad();
    public Task UnloadAsync() => App.OnGameUnload();
}
