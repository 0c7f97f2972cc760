using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

public readonly partial struct PathfindingNavMeshProcessor
{
    /// <summary>
    /// The latest complete paths. They are reused as long as the mesh doesn't change: bots request the path to an enemy's hall with each decision.
    /// </summary>
    static class Cache
    {
        struct Entry
        {
            public NavMeshData? mesh;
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
            foreach (ref var entry in pool.AsSpan())
            {
                if (
                    entry.mesh != graph.navMeshData
                    || entry.meshVersion != graph.meshVersion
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
            if (path.result != PathCompleteState.Complete)
                return;
            ref var entry = ref pool[currentIndex];
            currentIndex = (currentIndex + 1) % pool.Length;
            entry.path.Recycle();
            entry = new Entry
            {
                mesh = graph.navMeshData,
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
    }
}
