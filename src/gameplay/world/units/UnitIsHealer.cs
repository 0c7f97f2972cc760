namespace Orrery.Gameplay;

/// <summary>The unit heals others instead of attacking. It also needs <see cref="HealInRange"/>.</summary>
public struct UnitIsHealer : IStructComponent;
