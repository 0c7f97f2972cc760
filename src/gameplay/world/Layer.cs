namespace Orrery.Gameplay;

/// <summary>Where a unit moves, or what it can hit. A shot needs a bit in common with its target.</summary>
[Flags]
public enum Layer
{
    None = 0,
    Ground = 1,
    Water = 2,
    Air = 4,
}
