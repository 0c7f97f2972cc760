namespace Backend.Configuration;

/// <summary>The authored configuration is at fault. The message holds one line for each fault.</summary>
public sealed class ContentException(IEnumerable<string> faults) : Exception(string.Join('\n', faults));
