namespace Orrery.Gameplay;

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
