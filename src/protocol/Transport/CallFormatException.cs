namespace Cindermoor.Interop.Transport;

/// <summary>The peer has sent messages that don't form a call, see <see cref="CallSocket"/>. Only this call ends.</summary>
public sealed class CallFormatException(string message) : IOException(message);
