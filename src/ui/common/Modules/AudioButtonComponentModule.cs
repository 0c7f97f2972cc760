using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Replaces the usual sound of the button's presses.</summary>
public sealed class AudioButtonComponentModule(SoundRef data) : ButtonModule
{
    protected override bool OnPress()
    {
        Engine.current.sounds.Play(data);
        return true;
    }
}
