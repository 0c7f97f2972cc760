namespace Orrery.Gameplay;

/// <summary>Something that a trigger does. Files name its kind in "type". Battles share the object, so it keeps nothing of them.</summary>
public interface IAction
{
    /// <inheritdoc cref="ICondition.caption"/>
    string caption { get; }

    /// <inheritdoc cref="ICondition.GetText"/>
    string GetText(MapData mapData);

    /// <inheritdoc cref="ICondition.HasUI"/>
    bool HasUI();

    ActionType Execute(in ConditionContext context);
}
