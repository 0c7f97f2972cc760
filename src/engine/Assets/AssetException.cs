namespace Hollin;

/// <summary>An asset is missing or its file is at fault. The message holds one line for each fault.</summary>
public sealed class AssetException(IReadOnlyList<string> faults) : Exception(string.Join('\n', faults))
{
    const int mostShown = 8;

    public IReadOnlyList<string> faults { get; } = faults;

    /// <summary>As many as fit into a window; the log has them all.</summary>
    public string firstFaults => string.Join('\n', faults.Take(mostShown)) + (faults.Count > mostShown ? "\n..." : "");

    public AssetException(string fault)
        : this([fault]) { }
}
