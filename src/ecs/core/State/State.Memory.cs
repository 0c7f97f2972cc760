namespace Loam.ECS;

public unsafe partial class State
{
    /// <summary>The memory usage of the state's parts in bytes, the largest first. The rest belongs to lists in components.</summary>
    public IEnumerable<(string what, long bytes)> MeasureMemory()
    {
        var found = new List<(string what, long bytes)>();
        for (int i = 0; i < Math.Min(headers.length, ComponentTypesRegistry.count); i++)
        {
            var type = ComponentTypesRegistry.Get(i);
            long bytes = 0;
            for (var pointer = headers.data[i].block; pointer.IsValid; )
            {
                var block = (ColumnBlock*)allocator.GetPtr(pointer);
                bytes += ColumnBlock.SizeFor(type, block->capacity);
                pointer = block->next;
            }
            found.Add((type.ToString(), bytes));
        }
        found.Add(("types of entities", typesOfEntity.Sum(static row => (long)row.length * sizeof(ulong))));
        storage.MeasureMemory(found);
        return found.Where(static one => one.bytes > 0).OrderByDescending(static one => one.bytes);
    }
}
