namespace Orrery.Meta;

// The tutorial stage contains flags of finished lessons in the lower bits, and the number of the next tutorial map above them.
public sealed partial class Profile
{
    public const int BITS_STORE_TUTORIAL_LEVEL = 4;

    /// <summary>All tutorial maps are done.</summary>
    public const int TUTORIAL_STAGE_MAX = 15;

    const int BITS_OF_FLAGS = 32 - BITS_STORE_TUTORIAL_LEVEL;

    int? sentStage;

    /// <summary>Lessons about the screens.</summary>
    [Flags]
    public enum TutorialFlag
    {
        BattlePassCompleted = 1,
        TrophyRoadCompleted = 2,
        DeckCompleted = 4,
        LeaderboardCompleted = 8,
        UpgradeUnitCompleted = 16,
        EquipUnitCompleted = 32,
        BountyBoardCompleted = 64,
        ExpeditionsCompleted = 256,
    }

    /// <summary>The tutorial map to play next.</summary>
    public int GetCurrentTutorialMapOrderNum() => MapOf(data.Value?.TutorialStage ?? 0);

    public bool IsTutorialMapsCompleted() => GetCurrentTutorialMapOrderNum() == TUTORIAL_STAGE_MAX;

    /// <summary>True if any of them is done.</summary>
    public bool GetTutorialFlagsState(TutorialFlag flags) => ((data.Value?.TutorialStage ?? 0) & (int)flags) != 0;

    /// <summary>Sends it in the background. The profile changes after the server's answer.</summary>
    public void SetTutorialFlag(TutorialFlag flags, bool value) => SendTutorialStage(value ? latestStage | (int)flags : latestStage & ~(int)flags);

    /// <inheritdoc cref="SetTutorialFlag"/>
    public void SetTutorialMapCurrentNum(int orderNum) => SendTutorialStage((latestStage & ((1 << BITS_OF_FLAGS) - 1)) | (orderNum << BITS_OF_FLAGS));

    /// <inheritdoc cref="SetTutorialFlag"/>
    public void SetTutorialMapsCompleted(bool value) => SetTutorialMapCurrentNum(value ? TUTORIAL_STAGE_MAX : 0);

    /// <summary>Completes all maps and the lessons between them, on the server too.</summary>
    public Task SkipTutorial() =>
        SetTutorialStateAsync(
            latestStage
                | (int)(TutorialFlag.TrophyRoadCompleted | TutorialFlag.DeckCompleted | TutorialFlag.UpgradeUnitCompleted)
                | (TUTORIAL_STAGE_MAX << BITS_OF_FLAGS)
        );

    public async Task SetTutorialStateAsync(int tutorialState)
    {
        sentStage = tutorialState;
        try
        {
            await Server.calls.profile.SetTutorialStageAsync(new SetTutorialStageRequest { TutorialStage = tutorialState });
            Edit(profile => profile.TutorialStage = tutorialState);
        }
        finally
        {
            // A newer value may be on its way.
            if (sentStage == tutorialState)
                sentStage = null;
        }
    }

    /// <summary>The last value sent, so that the next change includes it before the profile does.</summary>
    int latestStage => sentStage ?? data.Value?.TutorialStage ?? 0;

    void SendTutorialStage(int stage) => SetTutorialStateAsync(stage).ForgetCall();

    static int MapOf(int stage) => (int)((uint)stage >> BITS_OF_FLAGS);
}
