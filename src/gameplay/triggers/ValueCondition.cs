namespace Orrery.Gameplay;

public enum ValueCondition
{
    Equals,
    NotEquals,
    Less,
    Greater,
    LessOrEquals,
    GreaterOrEquals,

    /// <summary>Like "greater or equals", but the actions run as many times as the measured value.</summary>
    AtLeast,

    /// <summary>Like "less or equals", but the actions run as many times as the measured value.</summary>
    AtMost,
}
