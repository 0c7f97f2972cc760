using Orrery.App;

namespace Orrery;

/// <summary>The server that this program starts for itself does not start. The message is a sentence for the player.</summary>
public sealed class ServerStartException(string message, Exception cause) : TroubleException(message, cause);
