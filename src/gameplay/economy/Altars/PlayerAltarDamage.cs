namespace Orrery.Gameplay;

public struct PlayerAltarDamage : IStructComponent
{
    public float factor;
}
