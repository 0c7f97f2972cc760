namespace Orrery.Gameplay;

/// <summary>
/// A search for units around a point, to be used with <c>foreach</c>. The results have the order of the tree and aren't sorted by distance. Searches can
/// be nested.
/// </summary>
public struct TreeCollection
{
    StackArray10<int> with,
        without;
    float2 position;
    float range;
    bool checkOwner,
        reverseOwner;
    Entity owner;

    public TreeCollection With<T>()
        where T : struct, IComponentBase => Add(ref with, AllComponentTypes<T>.typeId);

    public TreeCollection Without<T>()
        where T : struct, IComponentBase => Add(ref without, AllComponentTypes<T>.typeId);

    public readonly TreeCollection GetResults(float2 position, float range) => this with { position = position, range = range };

    public readonly TreeCollection GetResultsOwner(float2 position, float range, Entity owner) =>
        this with
        {
            position = position,
            range = range,
            checkOwner = true,
            reverseOwner = false,
            owner = owner,
        };

    public readonly TreeCollection GetResultsNotOwner(float2 position, float range, Entity notOwner) =>
        this with
        {
            position = position,
            range = range,
            checkOwner = true,
            reverseOwner = true,
            owner = notOwner,
        };

    public readonly bool IsValid(in Entity entity)
    {
        var state = Worlds.current.currentState!;
        for (int i = 0; i < with.Length; i++)
            if (!state.HasDataBit(entity, with[i]))
                return false;
        for (int i = 0; i < without.Length; i++)
            if (state.HasDataBit(entity, without[i]))
                return false;
        return !checkOwner || entity.Read<Owner>().player == owner != reverseOwner;
    }

    public readonly Enumerator GetEnumerator() => new(this);

    TreeCollection Add(ref StackArray10<int> ids, int typeId)
    {
        ids.Resize(ids.Length + 1);
        ids[ids.Length - 1] = typeId;
        return this;
    }

    public struct Enumerator : IDisposable
    {
        // Result lists that aren't in use. Only accessed by the thread of the tick.
        static readonly Stack<NativeList<QuadElement<Entity>>> free = new();

        readonly TreeCollection collection;
        readonly NativeList<QuadElement<Entity>> results;
        int index = -1;

        internal Enumerator(in TreeCollection collection)
        {
            this.collection = collection;
            results = free.TryPop(out var list) ? list : new NativeList<QuadElement<Entity>>(64);
            NativeQuadTreeUtils<Entity>.GetResults(collection.position, collection.range, results);
        }

        public readonly Entity Current => results[index].element;

        public bool MoveNext()
        {
            while (++index < results.Length)
                if (results[index].element.IsAlive() && collection.IsValid(in results[index].element))
                    return true;
            return false;
        }

        public readonly void Dispose() => free.Push(results);
    }
}
