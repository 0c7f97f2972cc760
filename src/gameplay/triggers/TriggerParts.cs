namespace Orrery.Gameplay;

/// <summary>Something that a trigger waits for. Files name its kind in "type". Battles share the object, so it keeps nothing of them.</summary>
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

    ConditionResult Execute(in ConditionContext context);
}

/// <summary>A condition whose measure says how often the actions run.</summary>
public interface IConditionCount
{
    /// <summary>Of the last <see cref="ICondition.Execute"/>.</summary>
    int count { get; }
}

/// <summary>A condition that may count only when it begins to hold. Others always count.</summary>
public interface IConditionType
{
    ConditionType GetConditionType();
}

public enum ConditionType
{
    OnEnterCondition,
    WhileTrue,
}

public enum ConditionResult
{
    Failed,
    Success,

    /// <summary>Fails without readying a condition that counts only when it begins to hold.</summary>
    FailedNoWrite,

    /// <summary>Passes whatever was before, and adds no count.</summary>
    SuccessForced,
}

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

public enum ActionType
{
    MoveNext,

    /// <summary>Ends this run of the actions.</summary>
    Break,
}

/// <summary>Conditions of which one is enough.</summary>
public sealed class ConditionGroup
{
    public ICondition[]? conditions = [];
}

/// <summary>How the workshop lets a field be filled in.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FieldAttribute(FieldType fieldType, string? caption = null, string? after = null) : Attribute
{
    public FieldType fieldType { get; } = fieldType;

    /// <summary>None for the field's own name.</summary>
    public string? caption { get; } = caption;

    /// <summary>The field that this one stands behind; empty to stand first, none for its place in the code.</summary>
    public string? after { get; } = after;
}

public enum FieldType
{
    Unknown,
    Int,
    Bool,
    Float,
    String,
    Enum,
    IntValue = 10,
    FloatValue,
    ConditionType,
    Player,
    Location,
    UnitType,
    Trigger,
    Map,
    Order,
    OrderType,
    IntValueAction,
    FloatValueAction,
    Effect,
    InputAction,
    UIState,
    UITag,
    UnitTypeSingle,
    AIComplexity,
    UIHighlightTag,
    UnitTypeCreate,
    LocalId,
}
