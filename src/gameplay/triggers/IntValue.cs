namespace Orrery.Gameplay;

public struct IntValue
{
    public ValueCondition valueCondition;
    public int value;

    /// <summary>How often the actions run after the last comparison; 0 when it doesn't say.</summary>
    [NotAuthored]
    public int counter;
}
