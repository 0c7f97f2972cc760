namespace Orrery.Gameplay;

public struct PlayerData : IStructComponent
{
    public Player player;
    public Color color;
}
