namespace Orrery.Gameplay;

public struct UnitAudioDestroy : IComponentStatic
{
    public SoundRef sound;
}
