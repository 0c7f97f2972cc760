namespace Orrery.Meta;

/// <summary>Avatars and their frames, and the rating for ranked battles.</summary>
[SingleConfigResource("configs/Meta/ProfileConfig")]
public sealed class ProfileConfig : SingleConfig<ProfileConfig>
{
    /// <summary>Rating from which ranked battles are open.</summary>
    public int ratingToUnlockRankedMode;

    /// <summary>Avatars that every player can choose, by index.</summary>
    public AvatarSprite[] avatars = [];

    /// <summary>Colours of the frame around an avatar, by index.</summary>
    public Color[] frames = [];

    /// <summary>How collection pictures are cropped to the round avatar.</summary>
    public NftCollectionConfig[] nftCollectionConfigs = [];

    public AvatarSprite? GetAvatarSprite(int avatarId) => (uint)avatarId < (uint)avatars.Length ? avatars[avatarId] : null;

    public Color? GetFrameSprite(int frameId) => (uint)frameId < (uint)frames.Length ? frames[frameId] : null;

    /// <summary>An icon on a coloured disc.</summary>
    public struct AvatarSprite
    {
        /// <summary>Name of an icon.</summary>
        public string icon;

        /// <summary>Colour of the disc.</summary>
        public Color color;
    }

    public struct NftCollectionConfig
    {
        /// <summary>Only for designers.</summary>
        public string? name;

        /// <summary>The collection's id, case-insensitive.</summary>
        public string id;

        /// <summary>1 fills the disc with the whole picture.</summary>
        public float scaleFactor;

        /// <summary>Fractions of the picture's width and height.</summary>
        public float xOffset,
            yOffset;

        /// <summary>In pixels. Larger pictures are scaled down.</summary>
        public int maxTextureSize;
    }
}
