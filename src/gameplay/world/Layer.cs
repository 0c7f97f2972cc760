namespace Orrery.Gameplay;

/// <summary>Where a unit moves, or what it can hit. An attack can only hit a target if both have a layer in common.</summary>
[Flags]
public enum Layer
{
    None = 0,
    Ground = 1,
    Water = 2,
    Air = 4,
}
