namespace Orrery.Gameplay;

/// <summary>Conditions of which one is enough.</summary>
public sealed class ConditionGroup
{
    public ICondition[]? conditions = [];
}
