using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class LinkAccountResponseV2
{
    [JsonPropertyName("status")]
    public MergeAccountStatus Status { get; set; }

    [JsonPropertyName("existingAccount")]
    public ExistingPlayerAccountV2? ExistingAccount { get; set; }

    public LinkAccountResponseV2() { }

    public LinkAccountResponseV2(MergeAccountStatus status, ExistingPlayerAccountV2? existingAccount)
    {
        Status = status;
        ExistingAccount = existingAccount;
    }
}
