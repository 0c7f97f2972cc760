namespace Orrery.Gameplay;

public struct UnitAudioFire : IComponentStatic
{
    public SoundRef sound;
}
