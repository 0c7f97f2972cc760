namespace Orrery.Gameplay;

public sealed partial class MapSpecialTrigger
{
    /// <summary>For each trigger of the package, determines which fields can be set for each placement.</summary>
    public sealed class TriggerOverrides
    {
        public List<TriggerOverride> overrides = [];

        public TriggerOverride? GetItem(ulong triggerId) => overrides.Find(one => one.triggerId == triggerId);

        /// <summary>Returns the trigger's entry. Creates it if necessary.</summary>
        public TriggerOverride AddItem(ulong triggerId)
        {
            if (GetItem(triggerId) is { } known)
                return known;
            var item = new TriggerOverride { triggerId = triggerId };
            overrides.Add(item);
            return item;
        }

        public void RemoveTrigger(ulong triggerId) => overrides.RemoveAll(one => one.triggerId == triggerId);

        public bool IsOverridePlayer(ulong triggerId) => IsOverride(triggerId, OverrideType.Player, -1, -1);

        public void SetOverridePlayer(ulong triggerId, bool state) => SetOverride(triggerId, OverrideType.Player, -1, -1, state);

        /// <param name="listIndex">Index of the condition or action.</param>
        /// <param name="elementIndex">Index of its field.</param>
        public bool IsOverride(ulong triggerId, OverrideType type, int listIndex, int elementIndex)
        {
            if (GetItem(triggerId) is not { } item)
                return false;
            if (type == OverrideType.Player)
                return item.overridePlayers;
            var masks = item.MasksOf(type);
            return masks != null
                && (uint)listIndex < (uint)masks.Length
                && masks[listIndex].replacementMask is { } mask
                && (uint)elementIndex < (uint)mask.Length
                && mask[elementIndex];
        }

        /// <inheritdoc cref="IsOverride"/>
        public void SetOverride(ulong triggerId, OverrideType type, int listIndex, int elementIndex, bool state)
        {
            var item = AddItem(triggerId);
            if (type == OverrideType.Player)
            {
                item.overridePlayers = state;
                return;
            }
            ref var masks = ref item.MasksOf(type);
            masks = Padded(masks, listIndex + 1);
            ref var mask = ref masks[listIndex].replacementMask;
            if (mask == null || mask.Length <= elementIndex)
                Array.Resize(ref mask, elementIndex + 1);
            mask[elementIndex] = state;
        }

        /// <summary>Must be called when a condition or action was inserted at this index.</summary>
        public void Insert(ulong triggerId, int index, OverrideType type)
        {
            if (type == OverrideType.Player || GetItem(triggerId) is not { } item)
                return;
            ref var masks = ref item.MasksOf(type);
            var list = Padded(masks, index + 1).ToList();
            list.Insert(index, default);
            masks = [.. list];
        }

        /// <summary>Must be called when the condition or action at this index was removed.</summary>
        public void RemoveAt(ulong triggerId, int index, OverrideType type)
        {
            if (type == OverrideType.Player || GetItem(triggerId) is not { } item || item.MasksOf(type) == null)
                return;
            ref var masks = ref item.MasksOf(type);
            masks = [.. Padded(masks, index + 1).Where((_, i) => i != index)];
        }

        public void Move(ulong triggerId, int index, int targetIndex, OverrideType type)
        {
            if (type == OverrideType.Player || GetItem(triggerId) is not { } item || item.MasksOf(type) == null)
                return;
            ref var masks = ref item.MasksOf(type);
            var list = Padded(masks, math.max(index, targetIndex) + 1).ToList();
            var moved = list[index];
            list.RemoveAt(index);
            list.Insert(targetIndex, moved);
            masks = [.. list];
        }

        /// <summary>Returns the same data in the format of placed packages.</summary>
        public List<TriggerReflectionData> GetReflectionData() =>
            overrides.ConvertAll(static one => new TriggerReflectionData
            {
                triggerId = one.triggerId,
                overridePlayers = one.overridePlayers,
                conditionOverrides = Conditions(one.conditionOverrides),
                conditionOrOverrides = Conditions(one.conditionOrOverrides),
                actionOverrides =
                    one.actionOverrides == null
                        ? null
                        : Array.ConvertAll(
                            one.actionOverrides,
                            static mask => new TriggerReflectionData.ActionOverride { replacementMask = mask.replacementMask }
                        ),
            });

        static TriggerReflectionData.ConditionOverride[]? Conditions(TriggerOverride.ConditionOverride[]? masks) =>
            masks == null
                ? null
                : Array.ConvertAll(masks, static mask => new TriggerReflectionData.ConditionOverride { replacementMask = mask.replacementMask });

        static TriggerOverride.ConditionOverride[] Padded(TriggerOverride.ConditionOverride[]? masks, int count)
        {
            masks ??= [];
            if (masks.Length < count)
                Array.Resize(ref masks, count);
            return masks;
        }

        public sealed class TriggerOverride
        {
            public ulong triggerId;

            /// <summary>The players of the trigger can be set for each placement.</summary>
            public bool overridePlayers;

            public ConditionOverride[]? conditionOverrides,
                conditionOrOverrides,
                actionOverrides;

            internal ref ConditionOverride[]? MasksOf(OverrideType type)
            {
                switch (type)
                {
                    case OverrideType.Condition:
                        return ref conditionOverrides;
                    case OverrideType.ConditionOr:
                        return ref conditionOrOverrides;
                    default:
                        return ref actionOverrides;
                }
            }

            public struct ConditionOverride
            {
                /// <summary>One entry for each field of the condition or action.</summary>
                public bool[]? replacementMask;
            }
        }
    }
}
