using Hollin;

namespace Loam.Taptic;

public enum TapticType : byte
{
    None,
    Success,
    Warning,
    Failure,
    Light,
    Medium,
    Heavy,
    Vibrate,
    Selection,
    Curve,
}

/// <summary>Vibrates the player's game controller, if there is one.</summary>
public static class Taptic
{
    const int restMilliseconds = 20;

    // The motors of controllers can't follow faster changes.
    const float secondsPerSample = 0.05f;

    // The engine that plays a curve now. Tests run several.
    static Engine? curving;

    static readonly Shake light = new(20, 40),
        medium = new(40, 120),
        heavy = new(80, 255);

    public static void Play(TapticType type) =>
        Play(
                type switch
                {
                    TapticType.Success => [light, heavy],
                    TapticType.Warning => [heavy, medium],
                    TapticType.Failure => [medium, medium, heavy, light],
                    TapticType.Light or TapticType.Selection => [light],
                    TapticType.Medium => [medium],
                    TapticType.Heavy => [heavy],
                    TapticType.Vibrate => [new Shake(500, 255)],
                    _ => [],
                }
            )
            .Forget();

    /// <summary>Plays the curve as strength over seconds, from its first key to its last. Ignored while another curve plays.</summary>
    /// <param name="randomize">Makes the strength uneven, like falling stones.</param>
    public static void Play(Curve curve, bool randomize) => Follow(curve, randomize).Forget();

    static async Task Follow(Curve curve, bool randomize)
    {
        var engine = Engine.current;
        if (curving == engine)
            return;
        curving = engine;
        for (float time = curve.keys[0].time; time < curve.keys[^1].time; time += secondsPerSample)
        {
            float strength = math.clamp(curve.Evaluate(time), 0f, 1f);
            engine.host.Vibrate(randomize ? strength * engine.random.Range(0.5f, 1f) : strength, secondsPerSample);
            await engine.frame.Delay(secondsPerSample, unscaled: true);
        }
        curving = null;
    }

    static async Task Play(Shake[] pattern)
    {
        var engine = Engine.current;
        foreach (var (milliseconds, amplitude) in pattern)
        {
            engine.host.Vibrate(amplitude / 255f, milliseconds / 1000f);
            await engine.frame.Delay((milliseconds + restMilliseconds) / 1000f, unscaled: true);
        }
    }

    /// <param name="amplitude">255 at most.</param>
    readonly record struct Shake(int milliseconds, int amplitude);
}
