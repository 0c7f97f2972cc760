namespace Orrery.Gameplay;

/// <summary>Finds units within a distance, based on their positions at the start of the tick. Height is ignored.</summary>
public sealed class CollisionsTreeFeature : Feature
{
    public float mapSizeX => world.GetFeature<MapsFeature>()!.GetCurrentMapBounds().extents.x * 2f;
    public float mapSizeY => world.GetFeature<MapsFeature>()!.GetCurrentMapBounds().extents.y * 2f;

    protected override void OnConstruct() { }

    protected override void OnConstructLate() => AddSystem<PrepareQuadTreeSystem>();

    /// <summary>All units that can be damaged.</summary>
    public TreeCollection GetTreeCollectionDefault() => new TreeCollection().With<IsUnit>().With<UnitDamagable>().Without<IsShadowCopy>();

    /// <summary>The last-seen copies of buildings.</summary>
    public TreeCollection GetTreeCollectionShadow() => new TreeCollection().With<IsShadowCopy>();

    public TreeCollection GetTreeCollection<T>(T apply)
        where T : ITreeCollectionApply => apply.Apply(new TreeCollection());

    /// <summary>Appends every living unit within the radius.</summary>
    public void GetResults(float2 position, float radius, List<Entity> results)
    {
        foreach (var unit in new TreeCollection().GetResults(position, radius))
            results.Add(unit);
    }
}

/// <summary>Limits a search to the units that the caller needs.</summary>
public interface ITreeCollectionApply
{
    TreeCollection Apply(TreeCollection collection);
}

/// <summary>Fills the tree before any searches in this tick.</summary>
public sealed class PrepareQuadTreeSystem : SystemBase, IAdvanceTickPre, ILoadableSystem, ILoadableSync
{
    Filter units,
        memories;
    QuadElement<Entity>[] elements = new QuadElement<Entity>[100];

    public override void OnConstruct()
    {
        units = Filter.Create("Filter-PrepareQuadTreeSystem").With<IsUnit>().Push();
        memories = Filter.Create("Filter-PrepareQuadTreeSystem-ShadowCopies").With<IsShadowCopy>().Push();
    }

    public override void OnDeconstruct() => NativeQuadTreeUtils<Entity>.Dispose();

    public void Load(Action onComplete)
    {
        NativeQuadTreeUtils<Entity>.Construct(Area());
        onComplete();
    }

    public void AdvanceTickPre(in float deltaTime)
    {
        int count = 0;
        Add(units, ref count);
        Add(memories, ref count);
        NativeQuadTreeUtils<Entity>.PrepareTick(Area(), elements, count);
    }

    void Add(Filter entities, ref int count)
    {
        foreach (var entity in entities)
        {
            if (count == elements.Length)
                Array.Resize(ref elements, count * 2);
            var position = entity.GetPosition();
            elements[count++] = new QuadElement<Entity> { pos = new float2(position.x, position.z), element = entity };
        }
    }

    // Twice the map's size in each direction, so that units at the map's edge don't all end up in the outermost cells.
    AABB2D Area()
    {
        var feature = this.GetFeature<CollisionsTreeFeature>()!;
        return new AABB2D(float2.zero, new float2(feature.mapSizeX, feature.mapSizeY));
    }
}
