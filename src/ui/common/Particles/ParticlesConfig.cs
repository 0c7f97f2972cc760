using Hollin;

namespace Orrery.UI;

public enum ParticleType
{
    Gold,
    Rating,
}

/// <summary>Icons that fly to a growing number.</summary>
public sealed class ParticlesConfig : SingleConfig<ParticlesConfig>
{
    public ParticleConfig[] particleConfigs = [];

    public struct ParticleConfig
    {
        public ParticleType type;

        /// <summary>Name of an icon.</summary>
        public string icon;

        public Color color;

        /// <summary>Particles for each unit that was gained.</summary>
        public float countMultiplier;

        /// <summary>Units a second.</summary>
        public float speed;

        /// <summary>Units.</summary>
        public float size;

        /// <summary>Distance around the start, in units.</summary>
        public float spawnRadius;

        /// <summary>Played once per flight.</summary>
        public SoundRef sound;
    }
}
