namespace Hollin;

/// <summary>Plays a sound where its object is, from the moment the object is active; a loop ends with it.</summary>
public sealed class SoundEmitter : Scenescript
{
    public SoundRef sound;
    PlayingSound? playing;

    protected internal override void OnEnabled() => playing = sound.Play(prop.position);
    protected internal override void OnUpdate(float delta) => playing?.MoveTo(prop.position);

    protected internal override void OnDisabled()
    {
        if (playing is { recipe.loop: true })
            playing.Stop();
        playing = null;
    }
}
