using Hollin.Look;

namespace Orrery.Meta;

/// <summary>The looks of expedition locations. Colours of rarities are in the theme, a unit's look is in its model.</summary>
[SingleConfigResource("configs/Meta/ExpeditionsConfig")]
public sealed class ExpeditionsConfig : SingleConfig<ExpeditionsConfig>
{
    public ExpeditionConfig[] expeditionConfigs = [];

    /// <summary>The location's entry, or the first one if it has none.</summary>
    public ExpeditionConfig GetExpeditionLocationConfig(long locationId) =>
        Array.Find(expeditionConfigs, config => config.locationId == locationId) ?? expeditionConfigs[0];

    public sealed class ExpeditionConfig
    {
        public long locationId;

        /// <summary>The location seen from above.</summary>
        public LocationImage locationImage;

        /// <summary>Drawn behind the team, the farthest first.</summary>
        public ParallaxLayerConfig[] bgLayers = [];

        /// <summary>Drawn before the team.</summary>
        public ParallaxLayerConfig[] fgLayers = [];

        /// <summary>Colour of the sky.</summary>
        public Color locationBG;

        /// <summary>Colour of the sun or moon, and of the light on the ground.</summary>
        public Color sun;
    }

    /// <summary>An area of <c>content/look/dioramas/places.json</c>.</summary>
    public struct LocationImage
    {
        /// <summary>Its centre: x, and z as y.</summary>
        public float2 at;

        public Hour hour;
    }

    public struct ParallaxLayerConfig
    {
        public AssetRef<GroupAsset> sprite;

        /// <summary>Upper edge and height, as fractions of the screen's height.</summary>
        public float top,
            height;

        /// <summary>Multiplies the layer's colours: haze far away, dark close by.</summary>
        public Color tint;

        /// <summary>1 moves as fast as the team walks; farther layers use less.</summary>
        public float speedMultiplier;
    }
}
