namespace Orrery.Gameplay;

/// <summary>The building leaves no ruin and can't be converted.</summary>
public struct IsBuildingOnce : IStructComponent;
