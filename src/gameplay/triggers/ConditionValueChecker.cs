namespace Orrery.Gameplay;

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
