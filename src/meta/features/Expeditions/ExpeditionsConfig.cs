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

        /// <summary>The place from above.</summary>
        public LocationImage locationImage;

        /// <summary>Drawn behind the team, the farthest first.</summary>
        public ParallaxLayerConfig[] bgLayers = [];

        /// <summary>Drawn before the team.</summary>
        public ParallaxLayerConfig[] fgLayers = [];

        /// <summary>Of the sky over the place.</summary>
        public Color locationBG;

        /// <summary>Of the sun or the moon there, and of the light on the ground.</summary>
        public Color sun;
    }

    /// <summary>A part of <c>content/look/dioramas/places.json</c>.</summary>
    public struct LocationImage
    {
        /// <summary>Its middle: x, and z as y.</summary>
        public float2 at;

        public Hour hour;
    }

    public struct ParallaxLayerConfig
    {
        public AssetRef<GroupAsset> sprite;

        /// <summary>Upper edge and height, as parts of the screen's height.</summary>
        public float top,
            height;

        /// <summary>Multiplies the layer's colours: haze far away, dark close by.</summary>
        public Color tint;

        /// <summary>1 moves with the team's steps; what is farther away moves less.</summary>
        public float speedMultiplier;
    }
}
