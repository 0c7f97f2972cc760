namespace Hollin;

/// <summary>Computes a recipe into samples from -1 to 1, one channel, <see cref="Mixer.sampleRate"/> a second. The same each time.</summary>
public static class SoundSynth
{
    const float rate = Mixer.sampleRate;

    public static float[] Render(SoundRecipe recipe)
    {
        var samples = new float[Math.Max(1, (int)(recipe.seconds * rate))];
        uint noise = 0x9E3779B9;
        foreach (var layer in recipe.layers)
            for (int note = 0; note < layer.at.Length; note++)
                Add(layer, layer.at[note], note < layer.halfTones.Length ? layer.halfTones[note] : 0f, samples, recipe.loop, ref noise);
        if (recipe.echo > 0f)
            AddEcho(samples, (int)(recipe.echo * rate), recipe.echoVolume, recipe.loop);
        for (int i = 0; i < samples.Length; i++)
            samples[i] = Mixer.Soften(samples[i] * recipe.volume);
        // A cut is heard as a crack, so the last hundredth of a second fades.
        for (int i = 0, fade = Math.Min(samples.Length, (int)(rate / 100)); !recipe.loop && i < fade; i++)
            samples[^(i + 1)] *= i / (float)fade;
        return samples;
    }

    static void Add(SoundLayer layer, float at, float halfTones, float[] into, bool wraps, ref uint noise)
    {
        int start = (int)(at * rate), count = (int)(layer.seconds * rate);
        float pitch = layer.pitch * MathF.Pow(2f, halfTones / 12f);
        float glide = layer.pitchEnd > 0f ? MathF.Pow(layer.pitchEnd / layer.pitch, 1f / count) : 1f;
        float cutoff = layer.lowPass, cutoffGlide = layer.lowPassEnd > 0f ? MathF.Pow(layer.lowPassEnd / layer.lowPass, 1f / count) : 1f;
        float phase = 0f, bendPhase = 0f, low = 0f, band = 0f, slow = 0f;
        float ring = 1f, ringStep = MathF.Exp(-layer.fall / count), f = Narrowness(cutoff);
        float highShare = 1f - MathF.Exp(-2f * math.PI * layer.highPass / rate);
        for (int i = 0; i < count; i++, pitch *= glide, ring *= ringStep)
        {
            float t = i / rate;
            float step = pitch / rate;
            if (layer.vibrato > 0f)
                step *= 1f + layer.vibrato * MathF.Sin(2f * math.PI * layer.vibratoRate * t);
            float level = ring * Level(layer, t);
            float bent = phase + (layer.bend > 0f ? layer.bend * level * MathF.Sin(2f * math.PI * bendPhase) : 0f);
            float sample = layer.wave == Wave.Noise ? Noise(ref noise) : Shape(layer.wave, bent - MathF.Floor(bent), step);
            phase = (phase + step) % 1f;
            bendPhase = (bendPhase + step * layer.bendRatio) % 1f;
            if (cutoff > 0f)
            {
                if (cutoffGlide != 1f)
                    f = Narrowness(cutoff *= cutoffGlide);
                low += f * band;
                band += f * (sample - low - (1f - layer.resonance) * 1.4f * band);
                sample = low;
            }
            if (layer.highPass > 0f)
            {
                slow += highShare * (sample - slow);
                sample -= slow;
            }
            int index = start + i;
            if (wraps)
                into[index % into.Length] += sample * level * layer.volume;
            else if (index < into.Length)
                into[index] += sample * level * layer.volume;
        }
    }

    static float Level(SoundLayer layer, float t)
    {
        float level = math.saturate(t / math.max(0.0005f, layer.attack)) * math.saturate((layer.seconds - t) / math.max(0.0005f, layer.release));
        return layer.tremolo > 0f ? level * (1f - layer.tremolo * (0.5f + 0.5f * MathF.Sin(2f * math.PI * layer.tremoloRate * t))) : level;
    }

    // How much of each sample the filter lets in; above a sixth of the rate it would swing up.
    static float Narrowness(float cutoff) => 2f * MathF.Sin(math.PI * math.min(cutoff, rate / 6f) / rate);

    static float Shape(Wave wave, float phase, float step) => wave switch
    {
        Wave.Sine => MathF.Sin(2f * math.PI * phase),
        Wave.Triangle => 1f - 4f * MathF.Abs(phase - 0.5f),
        Wave.Square => (phase < 0.5f ? 1f : -1f) + Corner(phase, step) - Corner((phase + 0.5f) % 1f, step),
        _ => 2f * phase - 1f - Corner(phase, step),
    };

    // Rounds a jump over two samples; a sharp one would ring at pitches that are not in the note.
    static float Corner(float phase, float step)
    {
        if (phase < step)
        {
            float t = phase / step;
            return t + t - t * t - 1f;
        }
        if (phase > 1f - step)
        {
            float t = (phase - 1f) / step;
            return t * t + t + t + 1f;
        }
        return 0f;
    }

    static float Noise(ref uint state)
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return state / (float)uint.MaxValue * 2f - 1f;
    }

    static void AddEcho(float[] samples, int delay, float volume, bool wraps)
    {
        for (int i = delay; i < samples.Length; i++)
            samples[i] += samples[i - delay] * volume;
        for (int i = 0; wraps && i < delay && i < samples.Length; i++)
            samples[i] += samples[(samples.Length + i - delay % samples.Length) % samples.Length] * volume;
    }
}
