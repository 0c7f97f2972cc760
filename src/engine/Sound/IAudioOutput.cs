namespace Hollin;

/// <summary>Where the sound goes. The window's sound device is one; without it there are silence and a recording.</summary>
public interface IAudioOutput : IDisposable
{
    /// <summary>
    /// From now on take samples from the mixer whenever the device needs some, on any one thread:
    /// <see cref="Mixer.Render"/> fills left and right in turn, <see cref="Mixer.sampleRate"/> pairs a second.
    /// </summary>
    void Start(Mixer mixer);

    /// <summary>Once a frame on the main thread, with real time; a device has nothing to do here.</summary>
    void Update(float seconds) { }
}

/// <summary>Lets sounds pass and end in time without computing them.</summary>
public sealed class SilentOutput : IAudioOutput
{
    Mixer? mixer;

    public void Start(Mixer newMixer) => mixer = newMixer;

    public void Update(float seconds) => mixer?.Skip((int)(seconds * Mixer.sampleRate));

    public void Dispose() => mixer = null;
}

/// <summary>Keeps all that would be heard, for tests and for listening later.</summary>
public sealed class RecordingOutput : IAudioOutput
{
    readonly List<float> taken = [];
    Mixer? mixer;

    /// <summary>Left and right in turn.</summary>
    public IReadOnlyList<float> samples => taken;

    public void Start(Mixer newMixer) => mixer = newMixer;

    public void Update(float seconds)
    {
        var block = new float[2 * (int)(seconds * Mixer.sampleRate)];
        mixer?.Render(block);
        taken.AddRange(block);
    }

    public void Dispose() => mixer = null;
}
