namespace Orrery.Gameplay;

/// <summary>On an effect: its view lets it hear, once. On a shot: what its effect shall have.</summary>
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
