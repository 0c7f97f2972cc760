namespace Orrery.Gameplay;

/// <summary>On a player: the parent entity of all the player's elixirs.</summary>
public struct PlayerElixirsRoot : IStructComponent
{
    public Entity entity;
}
