using Hollin.Look;

namespace Orrery.Meta;

/// <summary>How the places of expeditions look. Rarities have their colours in the theme, units their view in their model.</summary>
[SingleConfigResource("configs/Meta/ExpeditionsConfig")]
public sealed class ExpeditionsConfig : SingleConfig<ExpeditionsConfig>
{
    public ExpeditionConfig[] expeditionConfigs = [];

    /// <summary>The place of a configured expedition, by its location; the first one for places without a look.</summary>
    public ExpeditionConfig GetExpeditionLocationConfig(long locationId) =>
        Array.Find(expeditionConfigs, config => config.locationId == locationId) ?? expeditionConfigs[0];

    public sealed class ExpeditionConfig
    {
        public long locationId;

        /// <summary>Drawn behind the team, the farthest first.</summary>
        public ParallaxLayerConfig[] bgLayers = [];

        /// <summary>Drawn before the team.</summary>
        public ParallaxLayerConfig[] fgLayers = [];

        /// <summary>Of the sky and the water over the place.</summary>
        public Color locationBG;
    }

    public struct ParallaxLayerConfig
    {
        public AssetRef<GroupAsset> sprite;

        /// <summary>1 moves with the team's steps; what is farther away moves less.</summary>
        public float speedMultiplier;
    }
}
