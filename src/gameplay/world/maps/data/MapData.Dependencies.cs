namespace Orrery.Gameplay;

public partial class MapData
{
    /// <summary>The packages of triggers that are placed on a map.</summary>
    public sealed class Dependencies
    {
        public List<Item> items = [];

        /// <summary>Places a package on the map. Its triggers and locations are copied.</summary>
        public Item Add(MapSpecialTrigger package, int3 cell)
        {
            var item = DeepCopy.Of(
                new Item
                {
                    id = items.Select(static one => one.id).DefaultIfEmpty().Max() + 1,
                    name = package.name,
                    position = cell,
                    triggers = package.triggers,
                    triggersReflectionData = package.triggerOverrides.GetReflectionData(),
                    locations = package.locations,
                }
            );
            items.Add(item);
            return item;
        }

        public void Remove(Item item) => items.Remove(item);

        /// <summary>Returns the position of a placed package; the map's centre if the id is unknown.</summary>
        public int3 GetOffset(int depId) => Find(depId)?.position ?? int3.zero;

        public List<Location> GetLocations(int depId) => Find(depId)?.locations ?? [];

        Item? Find(int depId) => items.Find(one => one.id == depId);

        /// <summary>A placed package.</summary>
        public sealed class Item
        {
            /// <summary>Starts at 1. Distinguishes the triggers of several placements of the same package.</summary>
            public int id;

            /// <summary>The package's name.</summary>
            public string name = "";

            public int3 position;
            public List<Trigger> triggers = [];
            public List<TriggerReflectionData>? triggersReflectionData = [];

            /// <summary>Positions are relative to the package.</summary>
            public List<Location> locations = [];

            public TriggerReflectionData? GetReflectionData(ulong triggerId) => (triggersReflectionData ??= []).Find(one => one.triggerId == triggerId);
        }
    }

    /// <summary>Determines which values of a package's trigger can be set for this placement.</summary>
    public sealed class TriggerReflectionData
    {
        public ulong triggerId;
        public bool overridePlayers;
        public ConditionOverride[]? conditionOverrides,
            conditionOrOverrides;
        public ActionOverride[]? actionOverrides;

        public struct ConditionOverride
        {
            /// <summary>One entry for each field of the condition.</summary>
            public bool[]? replacementMask;
        }

        public struct ActionOverride
        {
            /// <summary>One entry for each field of the action.</summary>
            public bool[]? replacementMask;
        }
    }
}
