namespace Orrery.Gameplay;

public enum ValueCondition
{
    Equals,
    NotEquals,
    Less,
    Greater,
    LessOrEquals,
    GreaterOrEquals,

    /// <summary>As "greater or equals", and the actions run as often as the measured value says.</summary>
    AtLeast,

    /// <summary>As "less or equals", and the actions run as often as the measured value says.</summary>
    AtMost,
}
