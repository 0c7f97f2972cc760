namespace Hollin;

/// <summary>An asset is missing, or its file has errors. The message has one line for each error.</summary>
public sealed class AssetException(IReadOnlyList<string> faults) : Exception(string.Join('\n', faults))
{
    const int maxShown = 8;

    public IReadOnlyList<string> faults { get; } = faults;

    /// <summary>As many errors as fit in a window. The log contains all of them.</summary>
    public string firstFaults => string.Join('\n', faults.Take(maxShown)) + (faults.Count > maxShown ? "\n..." : "");

    public AssetException(string fault)
        : this([fault]) { }
}
