namespace Hollin;

/// <summary>An asset is missing, or its file has errors. The message has one line for each error.</summary>
public sealed class AssetException(IReadOnlyList<string> faults) : Exception(string.Join('\n', faults))
{
    const int mostShown = 8;

    public IReadOnlyList<string> faults { get; } = faults;

    /// <summary>As many errors as fit in a window. The log contains all of them.</summary>
    public string firstFaults => string.Join('\n', faults.Take(mostShown)) + (faults.Count > mostShown ? "\n..." : "");

    public AssetException(string fault)
        : this([fault]) { }
}
