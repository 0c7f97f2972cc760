using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Registers the interface's content types.</summary>
public static class UIFiles
{
    /// <summary>Once for an engine, before the first screen.</summary>
    public static void Register(Assets assets)
    {
        TutorialSystem.Register(assets);
        foreach (
            var type in (Type[])
                [
                    typeof(AnalyticsEvent),
                    typeof(DisableButton),
                    typeof(ExplainPart),
                    typeof(LockButton),
                    typeof(NextTutorialStep),
                    typeof(SetCurrentDateTime),
                    typeof(SetTutorialState),
                    typeof(TutorialSetFlag),
                    typeof(HasTutorialState),
                    typeof(IsOnReview),
                    typeof(MetaTutorialHasCompletedStages),
                    typeof(ProfileCardUpgradeAvailable),
                    typeof(ProfileHasNewUnit),
                    typeof(HasAppliedInviteCode),
                    typeof(WinsCount),
                    typeof(PromotionCompleted),
                    typeof(TutorialLevelNumber),
                    typeof(TutorialMapsCompleted),
                    typeof(UnitScreenHasUpgrade),
                ]
        )
            assets.types.Add(type);
        PopupConfig.Register(assets);
        assets.types.AddSingle<TweenConfig>();
        assets.types.AddSingle<ParticlesConfig>();
        assets.types.AddSingle<BattleAudioConfig>();
        assets.types.AddSingle<ShopConfig>();
        assets.types.AddSingle<CastleTypeAssetsConfig>();
        assets.types.AddSingle<ComplainOptionsConfig>();
    }
}
