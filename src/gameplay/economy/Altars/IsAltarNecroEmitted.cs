namespace Orrery.Gameplay;

/// <summary>Raised by an altar, and never again.</summary>
public struct IsAltarNecroEmitted : IStructComponent;
