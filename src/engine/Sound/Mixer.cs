namespace Hollin;

/// <summary>Adds up what is playing. The main thread adds sounds, the output's thread takes samples.</summary>
public sealed class Mixer
{
    public const int sampleRate = 44100;

    const int mostVoices = 48;
    // How far loudness moves each sample: from silence to full in about 15 ms, so that no change cracks.
    const float fadeStep = 1f / (0.015f * sampleRate);

    readonly Lock turn = new();
    readonly List<PlayingSound> voices = [];

    internal Mixer() { }

    /// <summary>Fills the whole block, left and right in turn.</summary>
    public void Render(Span<float> block)
    {
        block.Clear();
        lock (turn)
        {
            foreach (var voice in voices)
                if (voice.samples.ready is { } samples)
                    Add(voice, samples, block);
            voices.RemoveAll(static v => v.isOver);
        }
        for (int i = 0; i < block.Length; i++)
            block[i] = Soften(block[i]);
    }

    /// <summary>Lets time pass without computing anything.</summary>
    public void Skip(int frames)
    {
        lock (turn)
        {
            foreach (var voice in voices)
            {
                voice.position += frames * voice.pitch;
                voice.isOver = voice.isEnding || (!voice.recipe.loop && voice.position >= voice.recipe.seconds * sampleRate);
            }
            voices.RemoveAll(static v => v.isOver);
        }
    }

    /// <summary>Leaves quiet sounds as they are and bends loud ones so that they never pass 1.</summary>
    internal static float Soften(float x)
    {
        x = math.clamp(x, -3f, 3f);
        return x * (27f + x * x) / (27f + 9f * x * x);
    }

    internal void Start(PlayingSound sound)
    {
        lock (turn)
        {
            int same = 0;
            PlayingSound? oldest = null;
            foreach (var voice in voices)
            {
                if (voice.recipe != sound.recipe || voice.isEnding)
                    continue;
                same++;
                oldest ??= voice;
            }
            if (same >= sound.recipe.mostAtOnce && oldest != null)
                oldest.isEnding = true;
            else if (voices.Count >= mostVoices && voices.Find(static v => !v.recipe.loop) is { } any)
                any.isOver = true;
            voices.Add(sound);
        }
    }

    /// <summary>Once a frame: loudness follows buses, places and the listener.</summary>
    internal void Update(Action<PlayingSound> place)
    {
        lock (turn)
            foreach (var voice in voices)
                place(voice);
    }

    internal void Clear()
    {
        lock (turn)
        {
            foreach (var voice in voices)
                voice.isOver = true;
            voices.Clear();
        }
    }

    static void Add(PlayingSound voice, float[] samples, Span<float> block)
    {
        // The first samples carry the attack: no fade in.
        if (!voice.hasBegun)
            (voice.left, voice.right, voice.hasBegun) = (voice.wantedLeft, voice.wantedRight, true);
        float left = voice.isEnding ? 0f : voice.wantedLeft, right = voice.isEnding ? 0f : voice.wantedRight;
        for (int i = 0; i < block.Length && !voice.isOver; i += 2)
        {
            voice.left += math.clamp(left - voice.left, -fadeStep, fadeStep);
            voice.right += math.clamp(right - voice.right, -fadeStep, fadeStep);
            int at = (int)voice.position;
            float next = samples[at + 1 < samples.Length ? at + 1 : voice.recipe.loop ? 0 : at];
            float sample = samples[at] + (next - samples[at]) * (float)(voice.position - at);
            block[i] += sample * voice.left;
            block[i + 1] += sample * voice.right;
            voice.position += voice.pitch;
            if (voice.position >= samples.Length)
            {
                voice.position -= samples.Length;
                voice.isOver = !voice.recipe.loop;
            }
        }
        voice.isOver |= voice.isEnding && voice.left == 0f && voice.right == 0f;
    }
}
