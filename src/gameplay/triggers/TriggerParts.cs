namespace Orrery.Map.Triggers;

/// <summary>Something that a trigger waits for. Files name its kind in "type".</summary>
public interface ICondition
{
    /// <summary>Conditions with a lower one are asked first.</summary>
    int priority { get; }

    /// <summary>Whether the workshop has fields to fill in.</summary>
    bool HasUI();

    /// <summary>The kind's name in the workshop.</summary>
    string caption { get; }

    /// <summary>What it says, in a line; parts in back quotes stand out.</summary>
    string GetText(MapData mapData);
}

/// <summary>Something that a trigger does. Files name its kind in "type".</summary>
public interface IAction
{
    /// <inheritdoc cref="ICondition.caption"/>
    string caption { get; }

    /// <inheritdoc cref="ICondition.GetText"/>
    string GetText(MapData mapData);

    /// <inheritdoc cref="ICondition.HasUI"/>
    bool HasUI();
}

/// <summary>Conditions of which one is enough.</summary>
public sealed class ConditionGroup
{
    public ICondition[]? conditions = [];
}
