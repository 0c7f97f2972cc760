namespace Orrery.Gameplay;

public struct PlayerAltarSightRange : IStructComponent
{
    public float factor;
}
