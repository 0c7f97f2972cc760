namespace Hollin;

/// <summary>An asset is missing or its file is at fault. The message holds one line for each fault.</summary>
public sealed class AssetException(IReadOnlyList<string> faults) : Exception(string.Join('\n', faults))
{
    public IReadOnlyList<string> faults { get; } = faults;

    public AssetException(string fault)
        : this([fault]) { }
}
