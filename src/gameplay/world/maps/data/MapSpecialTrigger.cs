using System.Diagnostics.CodeAnalysis;

namespace Orrery.Gameplay;

/// <summary>
/// A package of triggers that can be placed on maps. It determines which values can be set for each placement, and updates this when conditions and
/// actions are added or removed.
/// </summary>
public sealed partial class MapSpecialTrigger : MapData
{
    public enum OverrideType
    {
        Player,
        Condition,
        ConditionOr,
        Action,
    }

    [SetsRequiredMembers]
    public MapSpecialTrigger() { }

    /// <summary>Shown in the workshop's list.</summary>
    [NotAuthored]
    public Texture? icon;

    public TriggerOverrides triggerOverrides = new();

    public override MapType GetMapType() => MapType.SpecialTrigger;

    public override Trigger ReplaceTrigger(Trigger from, Trigger to, bool copyMetaInfo)
    {
        triggerOverrides.RemoveTrigger(from.id);
        return base.ReplaceTrigger(from, to, copyMetaInfo);
    }

    public override void RemoveTrigger(Trigger trigger)
    {
        triggerOverrides.RemoveTrigger(trigger.id);
        base.RemoveTrigger(trigger);
    }

    public override void AddCondition(Trigger trigger, ICondition condition, bool toConditionGroup)
    {
        base.AddCondition(trigger, condition, toConditionGroup);
        int index = Array.IndexOf(trigger.GetConditions(toConditionGroup)!, condition);
        triggerOverrides.Insert(trigger.id, index, TypeOf(toConditionGroup));
    }

    public override void RemoveCondition(Trigger trigger, int index, bool conditionGroup)
    {
        triggerOverrides.RemoveAt(trigger.id, index, TypeOf(conditionGroup));
        base.RemoveCondition(trigger, index, conditionGroup);
    }

    public override void RemoveAction(Trigger trigger, int index)
    {
        triggerOverrides.RemoveAt(trigger.id, index, OverrideType.Action);
        base.RemoveAction(trigger, index);
    }

    public override void MoveAction(Trigger trigger, int index, int targetIndex)
    {
        if ((uint)targetIndex >= (uint)(trigger.actions?.Length ?? 0))
            return;
        triggerOverrides.Move(trigger.id, index, targetIndex, OverrideType.Action);
        base.MoveAction(trigger, index, targetIndex);
    }

    static OverrideType TypeOf(bool isGroup) => isGroup ? OverrideType.ConditionOr : OverrideType.Condition;
}
