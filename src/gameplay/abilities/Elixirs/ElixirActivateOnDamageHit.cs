namespace Orrery.Gameplay;

public struct ElixirActivateOnDamageHit : IComponentStatic
{
    public ElixirShotFilter shot;
}
