namespace Orrery.Gameplay;

public struct IntValue
{
    public ValueCondition valueCondition;
    public int value;

    /// <summary>How often the actions run after the last comparison; 0 if the comparison doesn't determine this.</summary>
    [NotAuthored]
    public int counter;
}
