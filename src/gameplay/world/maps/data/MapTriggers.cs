namespace Orrery.Gameplay;

public partial class MapData
{
    /// <summary>A named rectangle that triggers speak of.</summary>
    public sealed class Location
    {
        public ulong id;
        public string name = "";
        public string description = "";

        /// <summary>World units.</summary>
        public float3 position;

        /// <summary>Half of the whole size: from the middle to the edges.</summary>
        public int3 size;

        public Location Clone() => (Location)MemberwiseClone();
    }

    /// <summary>A folder of triggers.</summary>
    public class TriggerDirectory
    {
        public ulong id;
        public string name = "";
        public string description = "";

        /// <summary>0 lies at the root.</summary>
        public ulong parentDirectory;
    }

    /// <summary>Runs its actions, for each of its players, once all its conditions and one of its group hold.</summary>
    public sealed class Trigger : TriggerDirectory
    {
        public PlayerMask playerMask;
        public ICondition[]? conditions = [];
        public ConditionGroup conditionGroup = new();
        public IAction[]? actions = [];

        public ICondition[]? GetConditions(bool ofGroup) => ofGroup ? conditionGroup.conditions : conditions;

        /// <summary>Conditions are kept in the order of their priority, which is that of their evaluation.</summary>
        // A kind that this game doesn't know has left an empty place.
        public void AddCondition(ICondition condition, bool toConditionGroup) =>
            SetConditions([.. (GetConditions(toConditionGroup) ?? []).Append(condition).OrderBy(static one => one?.priority)], toConditionGroup);

        public void RemoveCondition(int index, bool conditionGroup) =>
            SetConditions([.. (GetConditions(conditionGroup) ?? []).Where((_, i) => i != index)], conditionGroup);

        public void AddAction(IAction action) => actions = [.. actions ?? [], action];

        public void RemoveAction(int index) => actions = [.. (actions ?? []).Where((_, i) => i != index)];

        /// <summary>A target outside of the list does nothing.</summary>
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
