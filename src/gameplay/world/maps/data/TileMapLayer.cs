namespace Orrery.Gameplay;

/// <summary>Back is the ground, Main what blocks the way, Front what stands on it.</summary>
public enum TileMapLayer
{
    Back,
    Main,
    Front,
}
