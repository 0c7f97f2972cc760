namespace Orrery.App;

/// <summary>Keys of the preferences.</summary>
public static class Constants
{
    public const string PREF_BOOTLOADABLES_RELOAD_REQUIRED = "App.Bootloadables.ReloadRequired";
    public const string PREF_DEV_FPS_COUNTER = "Dev.FpsCounter";
    public const string PREF_DEV_BATTLE_OVERRIDE_URI = "Dev.BattleServiceOverrideUri";
    public const string PREF_DEV_BATTLE_OVERRIDE_ALIAS = "Dev.BattleServiceOverrideAlias";
    public const string PREF_DEV_PERKS_OVERRIDES = "Dev.PerksLocalOverrides";
    public const string PREF_DEV_ELIXIRS_OVERRIDES = "Dev.ElixirsLocalOverrides";
    public const string PREF_DEV_SKINS_OVERRIDES = "Dev.SkinsLocalOverrides";
    public const string PREF_DEV_CUSTOM_MAP_ID_OVERRIDE = "Dev.CustomMapLocalOverride";
    public const string PREF_NETWORK_ENTRYPOINT_URL = "Network.DebugEntrypointUrl";
    public const string PREF_NETWORK_PLAYER_UUID = "Network.Player.UUID";
    public const string PREF_NETWORK_IDENTITY_STORAGE = "Network.Identity.Storage";
    public const string PREF_NETWORK_ENVIRONMENT_STAGE = "Entrypoint.Environment.UseStage";
    public const string PREF_NETWORK_MATCHMAKING_VERSION = "Entrypoint.Environment.MMVersion";
    public const string PREF_PROFILE_IGNORE_BOT = "LocalProfile.IgnoreBot";
    public const string PREF_PROFILE_TUTORIAL_COMPLETE = "LocalProfile.TutorialComplete";
    public const string PREF_TEMP_BATTLE_PLAYER_NUMBER = "Temp.BattlePlayerNumber";
    public const string PREF_ANNOUNCEMENTS_VIEWED = "AnnouncementsViewed";
    public const string PREF_REPLAYS_CONFIG = "ReplaysConfig";
    public const string PREF_CURRENT_LEAGUE = "CurrentLeague";
    public const string PREF_PROFILE_LOCAL_STORAGE = "Profile.LocalStorage";
    public const string PREF_BOUNTY_BOARD_TASKS_POSITIONS = "BountyBoard.TasksPositions";
    public const string PREF_ELIXIR_EXPLAINED = "LocalProfile.ElixirExplained";
    public const string PREF_GAME_MODE = "LocalProfile.GameMode";

    /// <summary>1 once the player has agreed to what is recorded.</summary>
    public const string PREF_CONSENT = "LocalUser.GDPR";
}
