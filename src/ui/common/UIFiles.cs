using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Everything of the interface that is authored under <c>content/</c>.</summary>
public static class UIFiles
{
    /// <summary>Once for an engine, before the first screen.</summary>
    public static void Register(Assets assets)
    {
        TutorialSystem.Register(assets);
        PopupConfig.Register(assets);
        assets.types.AddSingle<TweenConfig>();
        assets.types.AddSingle<ParticlesConfig>();
        assets.types.AddSingle<BattleAudioConfig>();
        assets.types.AddSingle<ShopConfig>();
        assets.types.AddSingle<CastleTypeAssetsConfig>();
        assets.types.AddSingle<ComplainOptionsConfig>();
    }
}
