namespace Orrery.Gameplay;

/// <summary>On a bullet: perks and elixirs leave it alone when it appears.</summary>
public struct StopBulletOverridePropagation : IStructComponent;
