namespace Loam.ECS.Pathfinding;

public readonly partial struct PathfindingNavMeshProcessor
{
    /// <summary>The last whole paths. They answer equal questions within one tick, as long as the mesh stays as it is.</summary>
    static class Cache
    {
        struct Entry
        {
            public Tick tick;
            public NavMeshGraph? graph;
            public int meshVersion;
            public float3 from,
                to;
            public int areas;
            public bool kilnEnabled;
            public Path path;
        }

        static readonly Entry[] pool = new Entry[20];
        static int currentIndex;

        public static bool Get(float3 from, float3 to, int areas, NavMeshGraph graph, bool kilnEnabled, out Path path)
        {
            path = default;
            if (!GetTick(out var tick))
                return false;
            foreach (ref var entry in pool.AsSpan())
            {
                if (
                    entry.graph != graph
                    || entry.meshVersion != graph.meshVersion
                    || entry.tick != tick
                    || entry.from != from
                    || entry.to != to
                    || entry.areas != areas
                    || entry.kilnEnabled != kilnEnabled
                )
                    continue;
                path = entry.path.Clone();
                return true;
            }
            return false;
        }

        public static void Set(float3 from, float3 to, int areas, NavMeshGraph graph, bool kilnEnabled, in Path path)
        {
            if (path.result != PathCompleteState.Complete || !GetTick(out var tick))
                return;
            ref var entry = ref pool[currentIndex];
            currentIndex = (currentIndex + 1) % pool.Length;
            entry.path.Recycle();
            entry = new Entry
            {
                tick = tick,
                graph = graph,
                meshVersion = graph.meshVersion,
                from = from,
                to = to,
                areas = areas,
                kilnEnabled = kilnEnabled,
                path = path.Clone(),
            };
        }

        public static void Reset()
        {
            foreach (ref var entry in pool.AsSpan())
                entry.path.Recycle();
            Array.Clear(pool);
        }

        static bool GetTick(out Tick tick)
        {
            tick = default;
            if (Worlds.currentWorld is not { } world)
            {
                Log.Error("[Path Cache] Worlds.currentWorld == null");
                return false;
            }
            if (world.GetState() is not { } state)
            {
                Log.Error("[Path Cache] world.GetState() == null");
                return false;
            }
            tick = state.tick;
            return true;
        }
    }
}
