namespace Orrery.Gameplay;

/// <summary>The unit was revived by an altar, and can't be revived again.</summary>
public struct IsAltarNecroEmitted : IStructComponent;
