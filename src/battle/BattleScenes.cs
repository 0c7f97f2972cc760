namespace Orrery;

/// <summary>The scenes that a battle loads.</summary>
public static class BattleScenes
{
    public static void Register(SceneWorld scenes)
    {
        scenes.Register("Empty", static _ => { });
        scenes.Register("battle", static _ => Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] }));
        foreach (string map in (string[])["duel", "crossing", "menu"])
            scenes.Register($"map-{map}", _ => Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, customMap = map }));
        scenes.Register("Game", static _ => new Sceneprop("OrreryInitializer").Add<OrreryInitializer>());
    }
}
