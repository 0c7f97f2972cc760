namespace Orrery.Gameplay;

/// <summary>On a new bullet: perks and elixirs aren't activated for it.</summary>
public struct StopBulletOverridePropagation : IStructComponent;
