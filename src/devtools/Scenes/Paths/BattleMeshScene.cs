using Hollin;
using Loam.ECS;
using Loam.ECS.Pathfinding;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>A battle with the navigation mesh of its ground drawn over it: what is bare, nobody can walk on.</summary>
public sealed class BattleMeshScene : Scenescript
{
    NavMeshRenderer mesh = null!;

    public static void Fill(Scene scene)
    {
        // The battle loads its own scene in place of this one.
        new Sceneprop("Mesh")
            .Add<BattleMeshScene>()
            .prop.SurviveSceneLoads();
        Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] });
    }

    protected override void OnCreated() => mesh = prop.Add<NavMeshRenderer>(static r => (r.color, r.sortingOrder) = (Color.white.WithAlpha(0.45f), 1000));

    protected override void OnUpdate(float delta) => mesh.graph = Worlds.currentWorld?.GetFeature<PathfindingFeature>()?.GetGraphByIndex<NavMeshGraph>(0);
}
