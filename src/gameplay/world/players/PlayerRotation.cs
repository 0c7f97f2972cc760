namespace Orrery.Gameplay;

public struct PlayerRotation : IStructComponent
{
    public float scaleFactor;
}
