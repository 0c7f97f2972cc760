namespace Orrery.Gameplay;

/// <summary>The match clock.</summary>
public struct GameTime : IStructComponent
{
    /// <summary>The limit in seconds.</summary>
    public float time;
    public float value;
    public GameTimeType type;

    /// <summary>Seconds since the match began, also on maps whose clock counts down.</summary>
    public readonly float elapsed => type == GameTimeType.MoveBackward ? time - value : value;
}

public enum GameTimeType
{
    None,
    MoveForward,
    MoveBackward,
}

public struct DayNight : IStructComponent
{
    /// <summary>The current phase, or the next one during a transition.</summary>
    public DayNightMode mode;
}

public enum DayNightMode
{
    None,
    Day,
    Night,
    Sunrise,
    Sunset,
}

/// <summary>The current transition between two phases.</summary>
public struct DayNightTimer : IStructComponent
{
    public DayNightMode currentMode;
    public DayNightMode targetMode;
    public float timer;
    public float timerRange;
    public float range;
    public float prevRange;
    public float rangeDuration;
}

public struct IsGamePaused : IStructComponent;
