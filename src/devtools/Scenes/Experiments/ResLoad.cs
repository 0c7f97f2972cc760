using Hollin;
using Hollin.Look;
using Hollin.Modelling;
using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Loads four views for this component and releases them again. The used memory shows whether they are gone.</summary>
public sealed class ResLoad : Scenescript
{
    static readonly AssetRef<ModelAsset>[] views =
    [
        new("models/buildings/hall"),
        new("models/buildings/yard"),
        new("models/buildings/spire"),
        new("models/buildings/altar"),
    ];

    readonly Label state = new("Nothing is loaded.") { Width = Length.Fill };
    readonly List<Figure> shown = [];
    BattlePicture picture = null!;
    ExperimentPanel panel = null!;

    public static void Fill(Scene scene) => new Sceneprop("Resources").Add<ResLoad>();

    protected override void OnCreated()
    {
        picture = new BattlePicture(new Sceneprop("Camera").Add<Camera>());
        picture.LookAt(new float2(-8f, 2f), 20f);
        picture.ShowGround(new GroundMap(40, 20, 5f));
        panel = ExperimentPanel.Show(
            "Resources",
            state,
            ExperimentPanel.Line(ExperimentPanel.Button("Load", () => Load().Forget()), ExperimentPanel.Button("Unload", Unload))
        );
    }

    protected override void OnStart() => Load().Forget();

    protected override void OnDestroyed()
    {
        Unload();
        panel.Hide(immediately: true);
        picture.Dispose();
    }

    public async Task Load()
    {
        if (shown.Count > 0)
            return;
        var models = await Task.WhenAll(views.Select(v => v.LoadAsync(this)));
        foreach (var model in models)
        {
            var figure = picture.Add(model);
            (figure.position, figure.side) = (new float3(shown.Count * 14f - 18f, 0f, 0f), 1);
            shown.Add(figure);
        }
        state.Text = $"{models.Length} views are loaded.";
    }

    public void Unload()
    {
        foreach (var figure in shown)
            figure.Remove();
        shown.Clear();
        foreach (var view in views)
            view.Unload(this);
        state.Text = "Nothing is loaded.";
    }
}
