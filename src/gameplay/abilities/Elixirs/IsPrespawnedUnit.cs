namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the unit or building was on the map before its player chose an elixir, which can now affect it.</summary>
public struct IsPrespawnedUnit : IStructComponent;
