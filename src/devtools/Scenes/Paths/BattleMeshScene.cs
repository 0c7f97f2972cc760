using Hollin;
using Loam.ECS;
using Loam.ECS.Pathfinding;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>Draws the navigation mesh over a battle. Units can't walk where there is none.</summary>
public sealed class BattleMeshScene : Scenescript
{
    NavMeshRenderer mesh = null!;

    public static void Fill(Scene scene)
    {
        // The battle replaces this scene with its own.
        new Sceneprop("Mesh")
            .Add<BattleMeshScene>()
            .prop.SurviveSceneLoads();
        Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] });
    }

    protected override void OnCreated() => mesh = prop.Add<NavMeshRenderer>(static r => (r.color, r.sortingOrder) = (Color.white.WithAlpha(0.45f), 1000));

    protected override void OnUpdate(float delta) => mesh.graph = Worlds.currentWorld?.GetFeature<PathfindingFeature>()?.GetGraphByIndex<NavMeshGraph>(0);
}
