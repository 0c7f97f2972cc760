namespace Orrery.App;

/// <summary>The player's settings, and the link that started the game.</summary>
sealed class BootloadableApp : IBootloadable
{
    public Task LoadAsync()
    {
        BootloadableContent.Begin();
        BattleSessionUri.Load();
        return App.OnGameLoad();
    }

    public Task UnloadAsync() => App.OnGameUnload();
}
