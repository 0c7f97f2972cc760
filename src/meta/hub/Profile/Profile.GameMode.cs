namespace Orrery.Meta;

public sealed partial class Profile
{
    /// <summary>New players start in public matches.</summary>
    public void LoadGameMode()
    {
        if (!localStorage.HasKey(Constants.PREF_GAME_MODE))
            localStorage.SetData(Constants.PREF_GAME_MODE, GameMode.Public);
        gameMode.Value = localStorage.GetData<GameMode>(Constants.PREF_GAME_MODE);
    }

    public void SetGameMode(GameMode mode)
    {
        localStorage.SetData(Constants.PREF_GAME_MODE, mode);
        gameMode.Value = mode;
    }

    /// <summary>Ranked battles require a rating.</summary>
    public bool IsGameModeActive(GameMode mode) =>
        mode switch
        {
            GameMode.Arcade or GameMode.Public or GameMode.Private => true,
            GameMode.Default => data.Value?.Base.Rating >= ProfileConfig.instance.ratingToUnlockRankedMode,
            _ => false,
        };
}
