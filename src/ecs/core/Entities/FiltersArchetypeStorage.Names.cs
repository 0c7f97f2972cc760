namespace Loam.ECS;

// What entities are called, for debugging tools. Empty until World.KeepNames.
public sealed unsafe partial class FiltersArchetypeStorage
{
    // States only contain indices. All worlds share the texts, so that a state can be copied to another one.
    static readonly List<string> names = [""];
    static readonly Dictionary<string, int> nameIndices = new() { [""] = 0 };

    /// <summary>By entity id.</summary>
    StateArray<int> nameOfEntity;

    internal string NameOf(in Entity entity) =>
        entity.id < nameOfEntity.length && IsAlive(entity.id, entity.generation) ? names[nameOfEntity.data[entity.id]] : "";

    internal void SetName(int id, string name)
    {
        if (!nameIndices.TryGetValue(name, out int index))
        {
            nameIndices.Add(name, index = names.Count);
            names.Add(name);
        }
        nameOfEntity.Grow(ref state.allocator, id + 1);
        nameOfEntity.data[id] = index;
    }
}
