namespace Orrery.Gameplay;

/// <summary>On the shared entity: the player from whose side the battle is displayed.</summary>
public struct ActivePlayer : IStructComponent
{
    public Entity player;
}
