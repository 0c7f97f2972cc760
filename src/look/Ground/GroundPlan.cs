using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>
/// What lies where on a map's ground, and the meshes of it all. Making it takes longer than painting it but needs no GPU, so a
/// worker may do it, as long as nobody changes the map meanwhile.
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
            Put(mark.model, mark.centre, mark.yaw, mark.scale, 1f);
        new GroundScatter(config, map, kinds, Put).Run();
        foreach (var model in things.Concat(grass).Select(static thing => thing.model).Distinct())
            _ = model.mesh;
    }

    public GroundMap map { get; }

    // Nobody walks around the map.
    void Put(ModelAsset model, float2 at, float yaw, float scale, float growth) =>
        (model.isBending && map.area.Contains(at) ? grass : things).Add(new Thing(model, at, yaw, scale, growth));
}
