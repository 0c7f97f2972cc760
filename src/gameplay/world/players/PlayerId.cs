namespace Orrery.Gameplay;

public struct PlayerId : IStructComponent
{
    public int id;
}
