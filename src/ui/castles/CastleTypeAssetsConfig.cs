using Cindermoor.Interop;
using Hollin;

namespace Orrery.UI;

/// <summary>How castles look and what they are called.</summary>
public sealed class CastleTypeAssetsConfig : SingleConfig<CastleTypeAssetsConfig>
{
    public CastleTypeVariant[] variants = [];

    /// <summary>The first one for a castle that has no entry.</summary>
    public CastleTypeVariant Find(CastleType type)
    {
        int index = Array.FindIndex(variants, variant => variant.castleType == type);
        return variants[Math.Max(0, index)];
    }

    public struct CastleTypeVariant
    {
        public CastleType castleType;
        public TextRef? name;

        /// <summary>Name of an icon.</summary>
        public string icon;

        /// <summary>A file of content/look/dioramas/.</summary>
        public string place;
    }
}
