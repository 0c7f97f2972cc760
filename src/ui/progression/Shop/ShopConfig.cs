using Cindermoor.Interop;
using Hollin;

namespace Orrery.UI;

/// <summary>The shop's names for kinds of rewards. The first matching entry counts.</summary>
public sealed class ShopConfig : SingleConfig<ShopConfig>
{
    public ShopCatalogItemContentVariant[] contentTypeVariants = [];

    public struct ShopCatalogItemContentVariant
    {
        public RewardType contentType;

        /// <summary>Name of an icon.</summary>
        public string? contentTypeIcon;

        public TextRef? contentLoc;

        /// <summary>Shown before the name, unless a countdown runs.</summary>
        public bool hasIcon;
    }
}
