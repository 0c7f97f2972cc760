namespace Orrery.Gameplay;

/// <summary>A condition that can be limited to the moment when it becomes true. Other conditions count as long as they are true.</summary>
public interface IConditionType
{
    ConditionType GetConditionType();
}
