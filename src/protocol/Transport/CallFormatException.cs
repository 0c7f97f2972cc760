namespace Cindermoor.Interop.Transport;

/// <summary>The other side of a WebSocket doesn't keep to the form of a call. It ends that call, nothing else.</summary>
public sealed class CallFormatException(string message) : IOException(message);
