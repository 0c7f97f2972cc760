namespace Orrery.Gameplay;

public struct FloatValue
{
    public ValueCondition valueCondition;
    public float value;

    /// <inheritdoc cref="IntValue.counter"/>
    [NotAuthored]
    public int counter;
}
