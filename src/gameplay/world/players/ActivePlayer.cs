namespace Orrery.Gameplay;

/// <summary>On the shared entity: whose battle this screen shows.</summary>
public struct ActivePlayer : IStructComponent
{
    public Entity player;
}
