namespace Orrery.Gameplay;

public struct PlayerMainBase : IStructComponent
{
    public Entity entity;
}
