namespace Orrery.Gameplay;

public struct PlayerName : IStructComponent
{
    public FixedString64 name;
}
