namespace Orrery.Gameplay;

public struct PlayerAltarSpeed : IStructComponent
{
    public float factor;
}
