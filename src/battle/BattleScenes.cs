namespace Orrery;

/// <summary>The scenes that a battle loads.</summary>
public static class BattleScenes
{
    public static void Register(SceneWorld scenes)
    {
        scenes.Register("Empty", static _ => { });
        Register(scenes, "battle", BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] });
        foreach (string map in (string[])["duel", "crossing", "menu", "first-tide", "wet-lamps", "narrows", "shallows"])
            Register(scenes, $"map-{map}", BattleParameters.Default with { type = BattleType.Custom, customMap = map });
        scenes.Register("Game", static _ => new Sceneprop("OrreryInitializer").Add<OrreryInitializer>());
    }

    // When the player leaves the battle, it starts again, unless it couldn't begin: then it would fail again.
    static void Register(SceneWorld scenes, string name, BattleParameters parameters) =>
        scenes.Register(
            name,
            _ =>
            {
                bool hasBegun = false;
                Battle.CreateAndLoad(
                    parameters with
                    {
                        showUI = true,
                        onLoaded = () => hasBegun = true,
                        onExit = () =>
                        {
                            if (hasBegun)
                                scenes.LoadSingle(name).Forget();
                        },
                    }
                );
            }
        );
}
