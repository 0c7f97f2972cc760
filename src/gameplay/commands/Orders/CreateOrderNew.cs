namespace Orrery.Gameplay;

/// <summary>Event of one tick: the unit joined an order.</summary>
public struct CreateOrderNew : IStructComponent;
