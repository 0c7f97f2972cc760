namespace Orrery.Gameplay;

public static class ValueActionExt
{
    public static int Apply(int value, IntValueAction action) => Apply(value, action.value, action.valueCondition);

    public static int Apply(int value, int newValue, ValueAction action) =>
        action switch
        {
            ValueAction.Add => Saturate((long)value + newValue),
            ValueAction.Subtract => Saturate((long)value - newValue),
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

    // Otherwise a very large gift would take everything away.
    static int Saturate(long value) => (int)Math.Clamp(value, int.MinValue, int.MaxValue);
}
