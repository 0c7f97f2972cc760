namespace Orrery.Gameplay;

/// <summary>A condition that may count only when it begins to hold. Others always count.</summary>
public interface IConditionType
{
    ConditionType GetConditionType();
}
