namespace Hollin;

/// <summary>Plays the mixed sound: the window's sound device, silence, or a recording.</summary>
public interface IAudioOutput : IDisposable
{
    /// <summary>
    /// Starts taking samples from the mixer, on any single thread. <see cref="Mixer.Render"/> fills a buffer with alternating left and right samples, <see
    /// cref="Mixer.sampleRate"/> pairs per second.
    /// </summary>
    void Start(Mixer mixer);

    /// <summary>Called once per frame on the main thread with real time. Devices don't need it.</summary>
    void Update(float seconds) { }
}

/// <summary>Lets sounds advance and end in time without computing them.</summary>
public sealed class SilentOutput : IAudioOutput
{
    Mixer? mixer;

    public void Start(Mixer newMixer) => mixer = newMixer;

    public void Update(float seconds) => mixer?.Skip((int)(seconds * Mixer.sampleRate));

    public void Dispose() => mixer = null;
}

/// <summary>Records everything, for tests and for listening later.</summary>
public sealed class RecordingOutput : IAudioOutput
{
    readonly List<float> taken = [];
    Mixer? mixer;

    /// <summary>Alternating left and right samples.</summary>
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
