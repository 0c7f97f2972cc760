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
