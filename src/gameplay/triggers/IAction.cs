namespace Orrery.Gameplay;

/// <summary>An action of a trigger. Files contain its kind as "type". Several battles use the same object, so it must not store any of their data.</summary>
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
