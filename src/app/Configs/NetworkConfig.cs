namespace Orrery.App;

/// <summary>Where the backend is and how patiently the game talks to it.</summary>
public sealed class NetworkConfig : SingleConfig<NetworkConfig>
{
    public sealed class ServerConfig
    {
        /// <summary>The entry point. Empty: the game starts a server of its own.</summary>
        public string entrypointAddress = "";

        /// <summary>The protocol that this client speaks; the entry point chooses servers by it.</summary>
        public string serverVersion = "1";

        /// <summary>Part of the login server's addresses.</summary>
        public string apiVersion = "v2";

        /// <summary>The environment in use. Logins are kept apart by it.</summary>
        public string environmentProduction = "production";

        /// <summary>What the environment for trials is called; a build for it has this name above too.</summary>
        public string environmentStage = "stage";

        public string GetEnvironment() => environmentProduction;
    }

    public ServerConfig serverConfig = new();

    /// <summary>Lets this client in during a maintenance.</summary>
    public bool bypassMaintenance;

    /// <summary>How often the entry point is asked before the player hears of it.</summary>
    public int connectToEntrypointAttempts = 3;

    /// <summary>Seconds between two of these attempts.</summary>
    public double intervalBetweenConnectionAttemptsSeconds = 1.0;

    /// <summary>The class of the screen on which the player logs in.</summary>
    public string loginScreen = "LoginScreen";

    /// <summary>Only clients of the same version meet in a match.</summary>
    public string clientVersion = "1";

    /// <summary>Battles never connect players directly.</summary>
    public bool disableP2P;

    /// <summary>Must be the same for two players who connect directly.</summary>
    public string peerToPeerConnectionKey = "";

    /// <summary>The class of the screen that tells of a lost connection.</summary>
    public string noConnectionScreen = "NoConnectionScreen";

    /// <summary>Seconds without a word from the server before the player hears of it.</summary>
    public float noConnectionTimeout = 10f;

    /// <summary>This game's id at the platform firm, for trials.</summary>
    public string corvaneAppIdStage = "";

    /// <summary>This game's id at the platform firm.</summary>
    public string corvaneAppIdProduction = "";

    /// <summary>Where the platform firm sends the browser after a login, for trials.</summary>
    public string corvaneLoginCallbackUrlStage = "";

    /// <summary>Where the platform firm sends the browser after a login.</summary>
    public string corvaneLoginCallbackUrlProduction = "";

    /// <summary>The page on which the platform firm asks the player to log in. Empty hides that way to log in.</summary>
    public string corvaneLoginUrl = "";

    /// <summary>The player's wallet at the platform firm.</summary>
    public string corvaneWalletUrl = "";

    /// <summary>The player's cards on the web.</summary>
    public string inventoryUrl = "";

    /// <summary>Where cards are made on the web.</summary>
    public string forgeUrl = "";

    /// <summary>Where tokens are changed.</summary>
    public string exchangeUrl = "";

    /// <summary>Help for players.</summary>
    public string supportUrl = "";

    /// <summary>The platform firm's market.</summary>
    public string corvaneMarketUrl = "";

    /// <summary>Offers the phone maker's login where the device has it.</summary>
    public bool allowAppleSignIn;

    /// <summary>Where a newer version of the game is, unless the entry point names a place.</summary>
    public string defaultUpgradeLink = "";

    /// <summary>The game's page at the platform firm.</summary>
    public string standaloneUpgradeLink = "";

    /// <summary>Sent with searches for a match: players meet only when theirs are the same.</summary>
    public string GetMatchmakingVersion() =>
        Engine.current.preferences.GetString(Constants.PREF_NETWORK_MATCHMAKING_VERSION, orElse: $"{clientVersion}.{ContentVersion.current}");

    public string GetUpdateLink() => defaultUpgradeLink;

    public string GetCorvaneAppId() => isStage ? corvaneAppIdStage : corvaneAppIdProduction;

    public string GetCorvaneLoginCallbackUrl() => isStage ? corvaneLoginCallbackUrlStage : corvaneLoginCallbackUrlProduction;

    bool isStage => serverConfig.environmentProduction == serverConfig.environmentStage;
}
