namespace Orrery.Meta;

/// <summary>The price isn't the one that the player has seen. Nothing was bought; show the new one.</summary>
public sealed class CouponException(string message) : TroubleException(message);
