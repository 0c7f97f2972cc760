namespace Loam.Taptic;

public enum TapticType : byte { None, Success, Warning, Failure, Light, Medium, Heavy, Vibrate, Selection, Curve }

/// <summary>What shakes. It knows the patterns of all kinds.</summary>
public interface ITapticBridge
{
    bool IsSupported();

    /// <param name="milliseconds">By turns of rest and of shaking, beginning with a rest.</param>
    /// <param name="amplitudes">One for each, from 0 to 255.</param>
    void Vibrate(ReadOnlySpan<int> milliseconds, ReadOnlySpan<int> amplitudes);
}

/// <summary>Lets the player feel what has happened, where something can shake.</summary>
public static class Taptic
{
    const int light = 20, medium = 40, heavy = 80, lightAmplitude = 40, mediumAmplitude = 120, heavyAmplitude = 255;

    static readonly int[] success = [0, light, light, heavy], successAmplitudes = [0, lightAmplitude, 0, heavyAmplitude];
    static readonly int[] warning = [0, heavy, light, medium], warningAmplitudes = [0, heavyAmplitude, 0, mediumAmplitude];
    static readonly int[] failure = [0, medium, light, medium, light, heavy, light, light];
    static readonly int[] failureAmplitudes = [0, mediumAmplitude, 0, mediumAmplitude, 0, heavyAmplitude, 0, lightAmplitude];

    /// <summary>Nothing on machines that cannot shake, such as those on a desk.</summary>
    public static ITapticBridge? bridge { get; set; }

    public static void Play(TapticType type)
    {
        if (bridge is not { } shaker || !shaker.IsSupported())
            return;
        switch (type)
        {
            case TapticType.Success: shaker.Vibrate(success, successAmplitudes); break;
            case TapticType.Warning: shaker.Vibrate(warning, warningAmplitudes); break;
            case TapticType.Failure: shaker.Vibrate(failure, failureAmplitudes); break;
            case TapticType.Light or TapticType.Selection: shaker.Vibrate([0, light], [0, lightAmplitude]); break;
            case TapticType.Medium: shaker.Vibrate([0, medium], [0, mediumAmplitude]); break;
            case TapticType.Heavy: shaker.Vibrate([0, heavy], [0, heavyAmplitude]); break;
            case TapticType.Vibrate: shaker.Vibrate([0, 500], [0, heavyAmplitude]); break;
        }
    }
}
