namespace Orrery.Gameplay;

public struct FloatValueAction
{
    public ValueAction valueCondition;
    public float value;
}
