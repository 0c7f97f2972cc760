namespace Orrery.Gameplay;

/// <summary>The owner according to the map. Becomes the actual owner when the game starts.</summary>
public struct InitOwner : IStructComponent
{
    public Player player;
}
