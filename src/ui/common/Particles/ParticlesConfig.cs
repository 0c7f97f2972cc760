using Hollin;

namespace Orrery.UI;

public enum ParticleType
{
    Gold,
    Rating,
}

/// <summary>What flies when a number has grown.</summary>
public sealed class ParticlesConfig : SingleConfig<ParticlesConfig>
{
    public ParticleConfig[] particleConfigs = [];

    public struct ParticleConfig
    {
        public ParticleType type;

        /// <summary>Name of an icon.</summary>
        public string icon;

        public Color color;

        /// <summary>How many fly for each one that was gained.</summary>
        public float countMultiplier;

        /// <summary>Units a second.</summary>
        public float speed;

        /// <summary>Units.</summary>
        public float size;

        /// <summary>Units around the place where they appear.</summary>
        public float spawnRadius;

        /// <summary>Once for the whole flight.</summary>
        public SoundRef sound;
    }
}
