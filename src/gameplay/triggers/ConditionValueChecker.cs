namespace Orrery.Gameplay;

/// <summary>Compares a measured value with the required one. Also stores how often the actions should run.</summary>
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
