namespace Cindermoor.Interop;

/// <summary>The authored configuration is invalid. The message has one line for each error.</summary>
public sealed class ContentException(IEnumerable<string> faults) : Exception(string.Join('\n', faults));
