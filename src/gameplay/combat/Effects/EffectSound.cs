namespace Orrery.Gameplay;

/// <summary>On an effect: the sound that its view plays once. On a bullet: the sound for the effect at its end.</summary>
public struct EffectSound : IStructComponent
{
    public SoundRef sound;
}

static class EffectSoundUtils
{
    public static void SetSound(this in Entity effect, SoundRef sound)
    {
        if (!sound.isEmpty && effect.IsAlive())
            effect.Set(new EffectSound { sound = sound });
    }
}
