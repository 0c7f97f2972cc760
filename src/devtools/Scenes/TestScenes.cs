using Hollin;
using Hollin.Look;
using Orrery.Tests.Experiments;

namespace Orrery.Console;

/// <summary>
/// The scenes that <c>./play --scene NAME</c> opens beside the game's own. To add one: write a static method that
/// fills a <see cref="Scene"/> and give it a line here. Names are lower case.
/// </summary>
public static class TestScenes
{
    static readonly (string name, Action<Scene> fill)[] all =
    [
        ("backdrops", BackdropsScene.Fill),
        ("battle-mesh", BattleMeshScene.Fill),
        ("cards", CardsScreen.Fill),
        ("controls", ControlsScene.Fill),
        ("drawarrow", DrawArrow.Fill),
        ("empty", static _ => { }),
        ("figures", FiguresScene.Fill),
        ("gallery", GalleryScene.Fill),
        ("graphicstest", GraphicsTest.Fill),
        ("overlays", OverlaysScene.Fill),
        ("quadtreetest", QuadTreeTest.Fill),
        ("resload", ResLoad.Fill),
        ("paths", PathsScene.Fill),
        ("portraits", PortraitsScene.Fill),
        ("shore", ShoreScene.At(Hour.Day)),
        ("shore-dusk", ShoreScene.At(Hour.Dusk)),
        ("shore-night", ShoreScene.At(Hour.Night)),
        ("swarm", SwarmScene.Fill),
        ("tweentest", TweenTest.Fill),
    ];

    public static IEnumerable<string> names => all.Select(s => s.name);

    public static void Register(SceneWorld scenes)
    {
        foreach (var (name, fill) in all)
            scenes.Register(name, fill);
    }
}
