namespace Orrery.Gameplay;

/// <summary>A group of conditions, of which only one must be met.</summary>
public sealed class ConditionGroup
{
    public ICondition[]? conditions = [];
}
