using System.Globalization;
using System.Numerics;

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

static class ValueConditionExtensions
{
    public static bool Holds<T>(this ValueCondition condition, T value, T required)
        where T : IComparisonOperators<T, T, bool> =>
        condition switch
        {
            ValueCondition.Equals => value == required,
            ValueCondition.NotEquals => value != required,
            ValueCondition.Less => value < required,
            ValueCondition.Greater => value > required,
            ValueCondition.LessOrEquals or ValueCondition.AtMost => value <= required,
            ValueCondition.GreaterOrEquals or ValueCondition.AtLeast => value >= required,
            _ => false,
        };
}

public enum ValueAction
{
    Add,
    Subtract,
    Set,
}

public struct IntValue
{
    public ValueCondition valueCondition;
    public int value;

    /// <summary>How often the actions run after the last comparison; 0 when it doesn't say.</summary>
    [NotAuthored]
    public int counter;
}

public struct FloatValue
{
    public ValueCondition valueCondition;
    public float value;

    /// <inheritdoc cref="IntValue.counter"/>
    [NotAuthored]
    public int counter;
}

public struct IntValueAction
{
    public ValueAction valueCondition;
    public int value;
}

public struct FloatValueAction
{
    public ValueAction valueCondition;
    public float value;
}

/// <summary>Compares what was measured with what is wanted, and leaves the count behind.</summary>
public readonly struct ConditionValueChecker
{
    readonly int value,
        requiredValue;
    readonly ValueCondition condition;

    public ConditionValueChecker(int value, ref IntValue required)
    {
        (this.value, requiredValue, condition) = (value, required.value, required.valueCondition);
        required.counter = condition is ValueCondition.AtLeast or ValueCondition.AtMost ? value : 0;
    }

    public bool GetResult() => condition.Holds(value, requiredValue);
}

/// <inheritdoc cref="ConditionValueChecker"/>
public readonly struct ConditionValueCheckerFloat
{
    readonly float value,
        requiredValue;
    readonly ValueCondition condition;

    public ConditionValueCheckerFloat(float value, ref FloatValue required)
    {
        (this.value, requiredValue, condition) = (value, required.value, required.valueCondition);
        required.counter = condition is ValueCondition.AtLeast or ValueCondition.AtMost && MathF.Abs(value) < int.MaxValue ? (int)MathF.Floor(value) : 0;
    }

    public bool GetResult() => condition.Holds(value, requiredValue);
}

public static class ValueActionExt
{
    public static int Apply(int value, IntValueAction action) => Apply(value, action.value, action.valueCondition);

    public static int Apply(int value, int newValue, ValueAction action) =>
        action switch
        {
            ValueAction.Add => unchecked(value + newValue),
            ValueAction.Subtract => unchecked(value - newValue),
            ValueAction.Set => newValue,
            _ => value,
        };

    public static float Apply(float value, float newValue, ValueAction action) =>
        action switch
        {
            ValueAction.Add => value + newValue,
            ValueAction.Subtract => value - newValue,
            ValueAction.Set => newValue,
            _ => value,
        };
}

public static partial class ConditionExt
{
    static readonly string[] valueConditions = ["=", "!=", "<", ">", "<=", ">=", "At Least", "At Most"];

    /// <summary>As the workshop lists them.</summary>
    public static string[] GetValueConditionValues() => [.. valueConditions];

    public static string GetValueConditionValue(ValueCondition condition) => valueConditions[(int)condition];

    public static string GetValueConditionValue(IntValue value) => $"{GetValueConditionValue(value.valueCondition)} {Number(value.value)}";

    internal static string Number(float value) => value.ToString(CultureInfo.InvariantCulture);

    internal static string Seconds(float seconds) => $"{Number(seconds)} seconds";

    /// <param name="otherwise">What 0 stands for.</param>
    internal static string InSeconds(float seconds, string otherwise) => seconds > 0f ? $"in {Seconds(seconds)}" : otherwise;
}
