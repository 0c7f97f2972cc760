namespace Hollin;

public enum Wave { Sine, Triangle, Square, Saw, Noise }

/// <summary>A sound as the sum of its layers, computed when it is first needed. Nothing is recorded.</summary>
public sealed class SoundRecipe : ConfigAsset
{
    /// <summary>What volume control it obeys.</summary>
    public string bus = SoundBus.effects;

    /// <summary>Loudness of the whole, 0 to 1.</summary>
    public float volume = 0.5f;

    /// <summary>Length in seconds; what rings longer is cut, or runs on into the beginning of a loop.</summary>
    public required float seconds;

    /// <summary>Plays until it is stopped.</summary>
    public bool loop;

    /// <summary>How much each play differs in pitch: 0.05 is up to 5 % higher or lower.</summary>
    public float pitchSpread;

    /// <summary>A further one of the same sound replaces the oldest.</summary>
    public int mostAtOnce = 4;

    /// <summary>Seconds until it is heard again; 0 for a dry sound.</summary>
    public float echo;

    /// <summary>How loud each echo is beside the one before.</summary>
    public float echoVolume = 0.3f;

    public required List<SoundLayer> layers;
}

public sealed class SoundLayer
{
    public Wave wave = Wave.Sine;
    public float volume = 1f;

    /// <summary>Length of one note in seconds.</summary>
    public required float seconds;

    /// <summary>In hertz; no meaning for noise.</summary>
    public float pitch = 440f;

    /// <summary>Where the pitch glides to by the end of the note; 0 stays.</summary>
    public float pitchEnd;

    /// <summary>When the notes begin, in seconds.</summary>
    public float[] at = [0f];

    /// <summary>How many half tones each note lies above the pitch; a missing one counts as 0.</summary>
    public float[] halfTones = [];

    /// <summary>Seconds from silence to full loudness.</summary>
    public float attack = 0.003f;

    /// <summary>How steeply it fades: 0 holds, 5 rings out like something struck.</summary>
    public float fall = 5f;

    /// <summary>Seconds of the fade at the end.</summary>
    public float release = 0.01f;

    /// <summary>Wavers in pitch: by this share, so many times a second.</summary>
    public float vibrato;
    public float vibratoRate = 5f;

    /// <summary>Wavers in loudness: by this share, so many times a second.</summary>
    public float tremolo;
    public float tremoloRate = 5f;

    /// <summary>Bends the wave by another one, for bells, shells and metal: how strongly, and how many times the pitch it has.</summary>
    public float bend;
    public float bendRatio = 1.4f;

    /// <summary>Takes away what is higher, in hertz; 0 leaves it out.</summary>
    public float lowPass;

    /// <summary>Where <see cref="lowPass"/> glides to by the end of the note; 0 stays.</summary>
    public float lowPassEnd;

    /// <summary>Stresses the pitches near <see cref="lowPass"/>, 0 to 0.95.</summary>
    public float resonance;

    /// <summary>Takes away what is lower, in hertz.</summary>
    public float highPass;
}
