using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A sound of its own for each press of the button, in place of the usual one.</summary>
public sealed class AudioButtonComponentModule(SoundRef data) : ButtonModule
{
    protected override bool OnPress()
    {
        Engine.current.sounds.Play(data);
        return true;
    }
}
