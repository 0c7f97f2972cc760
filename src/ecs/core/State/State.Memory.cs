namespace Loam.ECS;

public unsafe partial class State
{
    /// <summary>Bytes of state memory that the values of each component type take, with the room that is free among them. The largest first.</summary>
    public IEnumerable<(ComponentType type, long bytes)> MeasureComponents()
    {
        var found = new List<(ComponentType type, long bytes)>();
        for (int i = 0; i < headers.length; i++)
        {
            var type = ComponentTypesRegistry.Get(i);
            long bytes = 0;
            for (var place = headers.data[i].block; place.IsValid; )
            {
                var block = (ColumnBlock*)allocator.GetPtr(place);
                bytes += ColumnBlock.SizeFor(type, block->capacity);
                place = block->next;
            }
            if (bytes > 0)
                found.Add((type, bytes));
        }
        return found.OrderByDescending(static one => one.bytes);
    }
}
