namespace Orrery.Gameplay;

/// <summary>The owner that the map names; becomes Owner when the game starts.</summary>
public struct InitOwner : IStructComponent
{
    public Player player;
}
