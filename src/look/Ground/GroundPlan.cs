using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>
/// The positions of things on a map's ground, with their meshes. Creating it takes longer than painting but needs no GPU, so a worker thread may do
/// it while nobody changes the map.
/// </summary>
public sealed class GroundPlan
{
    internal readonly record struct Thing(ModelAsset model, float2 at, float yaw, float scale, float growth);

    internal readonly KindMaps kinds;
    internal readonly List<Thing> things = [],
        grass = [];

    public GroundPlan(LookConfig config, GroundMap map)
    {
        this.map = map;
        kinds = new KindMaps(map);
        foreach (var mark in map.landmarks)
            Add(mark.model, mark.centre, mark.yaw, mark.scale, 1f);
        new GroundScatter(config, map, kinds, Add).Run();
        foreach (var model in things.Concat(grass).Select(static thing => thing.model).Distinct())
            _ = model.mesh;
    }

    public GroundMap map { get; }

    // Grass off the map is painted with the other things, since nobody walks there and bends it.
    void Add(ModelAsset model, float2 at, float yaw, float scale, float growth) =>
        (model.isBending && map.area.Contains(at) ? grass : things).Add(new Thing(model, at, yaw, scale, growth));
}
