namespace Orrery.Gameplay;

/// <summary>On a player: the entity on which all elixirs hang.</summary>
public struct PlayerElixirsRoot : IStructComponent
{
    public Entity entity;
}
