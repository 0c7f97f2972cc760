namespace Orrery.Gameplay;

public partial class MapData
{
    /// <summary>A named rectangle to which triggers can refer.</summary>
    public sealed class Location
    {
        public ulong id;
        public string name = "";
        public string description = "";

        /// <summary>In world units.</summary>
        public float3 position;

        /// <summary>Half of the total size, from the centre to the edges.</summary>
        public int3 size;

        public Location Clone() => (Location)MemberwiseClone();
    }

    /// <summary>A folder of triggers.</summary>
    public class TriggerDirectory
    {
        public ulong id;
        public string name = "";
        public string description = "";

        /// <summary>0 for the root.</summary>
        public ulong parentDirectory;
    }

    /// <summary>Runs its actions for each of its players when all conditions, and at least one condition of its group, are met.</summary>
    public sealed class Trigger : TriggerDirectory
    {
        public PlayerMask playerMask;
        public ICondition[]? conditions = [];
        public ConditionGroup conditionGroup = new();
        public IAction[]? actions = [];

        public ICondition[]? GetConditions(bool ofGroup) => ofGroup ? conditionGroup.conditions : conditions;

        /// <summary>Returns the conditions of both lists. Those of unknown kinds are null.</summary>
        public ICondition?[] GetAllConditions() => [.. conditions ?? [], .. conditionGroup.conditions ?? []];

        /// <summary>Returns all conditions and actions. Those of unknown kinds are null.</summary>
        public object?[] GetParts() => [.. GetAllConditions(), .. actions ?? []];

        /// <summary>Conditions are sorted by priority, which is the order in which they are checked.</summary>
        // An entry is null if this version of the game doesn't know the kind of condition.
        public void AddCondition(ICondition condition, bool toConditionGroup) =>
            SetConditions([.. (GetConditions(toConditionGroup) ?? []).Append(condition).OrderBy(static one => one?.priority)], toConditionGroup);

        public void RemoveCondition(int index, bool conditionGroup) =>
            SetConditions([.. (GetConditions(conditionGroup) ?? []).Where((_, i) => i != index)], conditionGroup);

        public void AddAction(IAction action) => actions = [.. actions ?? [], action];

        public void RemoveAction(int index) => actions = [.. (actions ?? []).Where((_, i) => i != index)];

        /// <summary>Does nothing if the target index is outside the list.</summary>
        public void MoveAction(int index, int targetIndex)
        {
            if (actions == null || (uint)targetIndex >= (uint)actions.Length)
                return;
            var moved = actions.ToList();
            moved.RemoveAt(index);
            moved.Insert(targetIndex, actions[index]);
            actions = [.. moved];
        }

        void SetConditions(ICondition[] list, bool ofGroup)
        {
            if (ofGroup)
                conditionGroup.conditions = list;
            else
                conditions = list;
        }
    }
}
