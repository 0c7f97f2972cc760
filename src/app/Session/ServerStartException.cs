using Orrery.App;

namespace Orrery;

/// <summary>The server that this program starts for itself does not start. The message is a sentence for the player.</summary>
/// <param name="remedies">What he can do about it: the key of a button's text, and what it does. A new start follows.</param>
public sealed class ServerStartException(string message, Exception cause, params (string text, Action remedy)[] remedies) : TroubleException(message, cause)
{
    public IReadOnlyList<(string text, Action remedy)> remedies { get; } = remedies;
}
