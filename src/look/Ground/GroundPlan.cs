using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>
/// The positions of things on a map's ground, with their meshes. Creating it takes longer than painting but needs no GPU, so a worker thread may do
/// it while nobody changes the map.
/// </summary>
public sealed class GroundPlan
{
    internal readonly record struct Thing(ModelAsset model, float2 at, float yaw, float scale, float growth);

    // The map itself may change later.
    readonly GroundMap planned;

    internal readonly KindMaps kinds;
    internal readonly List<Thing> things = [],
        grass = [];

    public GroundPlan(LookConfig config, GroundMap map)
        : this(config, map, null) { }

    /// <param name="before">PERF: with an earlier plan of the same map, only changes are planned: 6 ms in place of 26 on the largest map.</param>
    internal GroundPlan(LookConfig config, GroundMap map, GroundPlan? before)
    {
        this.map = map;
        planned = map.Clone();
        changes = before == null ? null : map.DifferencesTo(before.planned);
        kinds = new KindMaps(map, before?.kinds, changes);
        if (before != null)
        {
            things.AddRange(before.things);
            grass.AddRange(before.grass);
        }
        foreach (var change in changes ?? [GroundScatter.AreaOf(map)])
            Plan(config, change);
        tallPatches = FindTallPatches();
    }

    public GroundMap map { get; }

    /// <summary>Where the map has changed (x, and z as y); null for everywhere.</summary>
    internal IReadOnlyList<Rect>? changes { get; }

    /// <summary>Patches of <see cref="GroundCells"/> where figures may be hidden.</summary>
    internal HashSet<(int, int)> tallPatches { get; }

    void Plan(LookConfig config, Rect area)
    {
        things.RemoveAll(thing => area.Contains(thing.at));
        grass.RemoveAll(thing => area.Contains(thing.at));
        foreach (var mark in map.landmarks)
            Add(mark.model, mark.centre, mark.yaw, mark.scale, 1f);
        new GroundScatter(config, map, kinds, Add).Run(area);

        // Grass off the map is painted with the other things, since nobody walks there and bends it.
        void Add(ModelAsset model, float2 at, float yaw, float scale, float growth)
        {
            if (!area.Contains(at))
                return;
            _ = model.mesh;
            (model.isBending && map.area.Contains(at) ? grass : things).Add(new Thing(model, at, yaw, scale, growth));
        }
    }

    HashSet<(int, int)> FindTallPatches()
    {
        const float reach = 2f;
        var patches = new HashSet<(int, int)>();
        foreach (var thing in things)
        {
            if (!thing.model.isTall)
                continue;
            // Tall things cover the ground behind them.
            float height = thing.growth > 1f ? thing.growth * 0.6f : 2.5f;
            int last = GroundCells.CellOf(thing.at.y + reach + height);
            for (int z = GroundCells.CellOf(thing.at.y - reach); z <= last; z++)
            for (int x = GroundCells.CellOf(thing.at.x - reach); x <= GroundCells.CellOf(thing.at.x + reach); x++)
                patches.Add((x, z));
        }
        return patches;
    }
}
