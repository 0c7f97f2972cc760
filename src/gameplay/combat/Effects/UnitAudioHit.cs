namespace Orrery.Gameplay;

public struct UnitAudioHit : IComponentStatic
{
    public SoundRef sound;
}
