namespace Orrery.Gameplay;

public struct IntValueAction
{
    public ValueAction valueCondition;
    public int value;
}
