namespace Orrery.Gameplay;

/// <summary>Back is the ground, Main contains obstacles, and Front contains objects on top of them.</summary>
public enum TileMapLayer
{
    Back,
    Main,
    Front,
}
