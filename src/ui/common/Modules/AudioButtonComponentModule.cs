using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A sound for each press of the button.</summary>
public sealed class AudioButtonComponentModule(SoundRef data) : ButtonModule
{
    protected override bool OnPress()
    {
        Engine.current.sounds.Play(data);
        return true;
    }
}
