namespace Orrery.Meta;

/// <summary>What a player can look like, and when he may fight for a rank.</summary>
[SingleConfigResource("configs/Meta/ProfileConfig")]
public sealed class ProfileConfig : SingleConfig<ProfileConfig>
{
    /// <summary>Rating from which ranked battles are open.</summary>
    public int ratingToUnlockRankedMode;

    /// <summary>Pictures that everybody may choose, by their number.</summary>
    public AvatarSprite[] avatars = [];

    /// <summary>Colours of the frame around an avatar, by their number.</summary>
    public Color[] frames = [];

    /// <summary>How pictures of collections are cut to the avatar's round.</summary>
    public NftCollectionConfig[] nftCollectionConfigs = [];

    public AvatarSprite? GetAvatarSprite(int avatarId) => (uint)avatarId < (uint)avatars.Length ? avatars[avatarId] : null;

    public Color? GetFrameSprite(int frameId) => (uint)frameId < (uint)frames.Length ? frames[frameId] : null;

    /// <summary>An icon on a coloured round.</summary>
    public struct AvatarSprite
    {
        /// <summary>Name of an icon.</summary>
        public string icon;

        /// <summary>Of the round behind the icon.</summary>
        public Color color;
    }

    public struct NftCollectionConfig
    {
        /// <summary>For the designer's eye.</summary>
        public string? name;

        /// <summary>The collection's id; upper and lower case are the same.</summary>
        public string id;

        /// <summary>1 fills the round with the whole picture.</summary>
        public float scaleFactor;

        /// <summary>Shares of the picture's width and height.</summary>
        public float xOffset,
            yOffset;

        /// <summary>Larger pictures are made smaller, in pixels.</summary>
        public int maxTextureSize;
    }
}
