namespace Orrery.Gameplay;

public enum ConditionType
{
    OnEnterCondition,
    WhileTrue,
}
