using Hollin.Modelling;

namespace Orrery.Views;

/// <summary>Keeps large fights readable: the denser the crowd, the smaller its fighters are drawn.</summary>
public sealed class CrowdModule : IModuleBase, IContext, IUpdatePost
{
    // Large fighters shrink more in a crowd: players know them by their shape.
    const float sizeOfSmall = 0.85f,
        sizeOfGreat = 0.72f,
        smallRadius = 1.8f,
        greatRadius = 3f;

    const float heightInCrowd = 0.62f;

    // Figures adapt to a denser crowd by this share of the difference per second.
    const float changing = 3f;

    readonly List<float3> places = [];
    Filter fighters;

    public World world { get; set; } = null!;

    public void OnConstruct() => fighters = Filter.Create("CrowdModule-Fighters").With<IsUnit>().With<UnitCanMove>().Push();

    public void OnDeconstruct() { }

    /// <summary>How large a figure is drawn in a crowd.</summary>
    /// <param name="crowd">0 with few fighters around, 1 in a large fight.</param>
    internal static float SizeOf(ModelAsset model, float crowd) =>
        math.lerp(1f, math.lerp(sizeOfSmall, sizeOfGreat, math.saturate(math.unlerp(smallRadius, greatRadius, model.radius))), crowd);

    /// <summary>The height of a figure in a crowd, as a share of its usual one. Low bodies cover few of those behind them, and hats keep their width.</summary>
    internal static float HeightOf(float crowd) => math.lerp(1f, heightInCrowd, crowd);

    public void UpdatePost(in float deltaTime)
    {
        var crowd = BattleStage.instance.picture.crowd;
        places.Clear();
        foreach (var unit in fighters)
        {
            if (((IViewModule)world.entityViews!).GetViewByEntity(in unit) is not UnitView { isShown: true, figure: not null } view || view.entity != unit)
                continue;
            var place = unit.GetPosition();
            view.crowd += (crowd.At(place) - view.crowd) * math.min(1f, changing * deltaTime);
            places.Add(place);
        }
        crowd.Clear();
        foreach (var place in places)
            crowd.Add(place);
    }
}
