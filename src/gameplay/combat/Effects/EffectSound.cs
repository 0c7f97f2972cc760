namespace Orrery.Gameplay;

public struct EffectSound : IStructComponent
{
    public SoundRef sound;
}
