namespace Orrery.Gameplay;

public partial class MapData
{
    /// <summary>The packages of triggers that are placed on a map.</summary>
    public sealed class Dependencies
    {
        public List<Item> items = [];

        /// <summary>Places a package. The map gets triggers and locations of its own.</summary>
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

        /// <summary>Where a package lies; the map's middle for an unknown one.</summary>
        public int3 GetOffset(int depId) => Find(depId)?.position ?? int3.zero;

        public List<Location> GetLocations(int depId) => Find(depId)?.locations ?? [];

        Item? Find(int depId) => items.Find(one => one.id == depId);

        /// <summary>A placed package.</summary>
        public sealed class Item
        {
            /// <summary>From 1; tells the triggers of two placements apart.</summary>
            public int id;

            /// <summary>The package's name.</summary>
            public string name = "";

            public int3 position;
            public List<Trigger> triggers = [];
            public List<TriggerReflectionData>? triggersReflectionData = [];

            /// <summary>Their places count from the package's.</summary>
            public List<Location> locations = [];

            public TriggerReflectionData? GetReflectionData(ulong triggerId) => (triggersReflectionData ??= []).Find(one => one.triggerId == triggerId);
        }
    }

    /// <summary>Which values of a package's trigger this placement may set itself.</summary>
    public sealed class TriggerReflectionData
    {
        public ulong triggerId;
        public bool overridePlayers;
        public ConditionOverride[]? conditionOverrides,
            conditionOrOverrides;
        public ActionOverride[]? actionOverrides;

        public struct ConditionOverride
        {
            /// <summary>One for each field of the condition.</summary>
            public bool[]? replacementMask;
        }

        public struct ActionOverride
        {
            /// <summary>One for each field of the action.</summary>
            public bool[]? replacementMask;
        }
    }
}
