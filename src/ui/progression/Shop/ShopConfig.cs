using Cindermoor.Interop;
using Hollin;

namespace Orrery.UI;

/// <summary>How the shop names what an offer holds. Of several entries that fit, the first counts.</summary>
public sealed class ShopConfig : SingleConfig<ShopConfig>
{
    public ShopCatalogItemContentVariant[] contentTypeVariants = [];

    public struct ShopCatalogItemContentVariant
    {
        public RewardType contentType;

        /// <summary>Name of an icon.</summary>
        public string? contentTypeIcon;

        public TextRef? contentLoc;

        /// <summary>The icon stands before the name unless a countdown runs.</summary>
        public bool hasIcon;
    }
}
