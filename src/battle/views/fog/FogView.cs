namespace Orrery.Views;

/// <summary>Shows in the battle's picture what the active player's team sees. The sea covers everything else.</summary>
public sealed class FogView : ScenescriptView
{
    FogOfWarFeature feature = null!;
    Hollin.Look.FogOfWar? fog;
    byte[] wanted = [],
        shown = [];
    int shownTeam;

    /// <summary>The view of the running battle; null without one.</summary>
    public static FogView? current { get; private set; }

    public override bool applyStateJob => false;

    protected override void OnInitialize()
    {
        current = this;
        feature = world.GetFeature<FogOfWarFeature>()!;
        ref readonly var data = ref world.ReadSharedData<FowDataSystem>();
        var bounds = feature.GetCurrentMapBounds();
        var size = new float2(bounds.extents.x, bounds.extents.y) * 2f;
        fog = new Hollin.Look.FogOfWar(data.map.width, data.map.height, new Rect(bounds.center.x - size.x / 2f, bounds.center.z - size.y / 2f, size.x, size.y));
        BattleStage.instance.picture.fog = fog;
        (wanted, shown) = (new byte[data.map.width * data.map.height], new byte[data.map.width * data.map.height]);
        shownTeam = -1;
    }

    protected override void OnUpdate(float deltaTime)
    {
        int team = PlayerUtils.activePlayerTeamId;
        world.ReadSharedData<FowDataSystem>().map.UpdateTextureBuffer(in world.currentState!.allocator, team, in feature.textureUpdateConfig, wanted);
        if (team == shownTeam && wanted.AsSpan().SequenceEqual(shown))
            return;
        // The sight of another team appears at once: it doesn't flow in from the previous one.
        fog!.Show(wanted, atOnce: team != shownTeam);
        shownTeam = team;
        (wanted, shown) = (shown, wanted);
    }

    protected override void OnDeInitialize()
    {
        // The stage may have gone first, and its picture with it.
        if (fog != null && Engine.current.scenes.FindFirst<BattleStage>()?.picture is { } picture && picture.fog == fog)
            picture.fog = null;
        fog = null;
        if (current == this)
            current = null;
    }
}
