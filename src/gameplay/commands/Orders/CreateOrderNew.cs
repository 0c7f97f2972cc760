namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the unit joined an order.</summary>
public struct CreateOrderNew : IStructComponent;
