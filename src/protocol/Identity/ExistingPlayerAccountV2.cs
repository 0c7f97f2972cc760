using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

/// <summary>The player to whom an external account is already linked.</summary>
public sealed class ExistingPlayerAccountV2
{
    [JsonPropertyName("rating")]
    public int Rating { get; set; }

    [JsonPropertyName("nickname")]
    public string? Nickname { get; set; }

    [JsonPropertyName("avatar")]
    public int Avatar { get; set; }

    [JsonPropertyName("nftAvatar")]
    public string? NftAvatar { get; set; }

    public ExistingPlayerAccountV2() { }

    public ExistingPlayerAccountV2(string? nickname, int avatar, string? nftAvatar, int rating)
    {
        Nickname = nickname;
        Avatar = avatar;
        NftAvatar = nftAvatar;
        Rating = rating;
    }
}
