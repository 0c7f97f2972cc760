namespace Orrery.Gameplay;

public struct PlayerAltarHealth : IStructComponent
{
    public float factor;
}
