namespace Orrery.Benchmarks.Matches;

using Console = System.Console;

/// <summary>Why bots' matches and the lessons never have some components. One that isn't here belongs to a rule that nobody meets.</summary>
static class Unseen
{
    static readonly (string reason, string[] names)[] reasons =
    [
        (
            "gone within its tick, or before the match begins",
            [
                "AddUnitHealth",
                "BuildAllGraphs",
                "CalculatePath",
                "HideStringMessage",
                "IsAllGraphsBuilt",
                "MapInitialization",
                "MistZoneInitialization",
                "PlayerBuildingsDeckChanged",
                "PlayerInitialization",
                "PlayerUnitsDeckChanged",
                "StringMessage",
                "TriggerAction",
                "ZoneInitialization",
            ]
        ),
        (
            "done by people's hands only",
            [
                "CalculatePathTimer",
                "HasManualTarget",
                "InterfacePressed",
                "InterfaceReleased",
                "LocalPlayerInputAction",
                "MultiselectGroup",
                "MultiselectGroupDestroyManual",
                "MultiselectGroupShared",
                "PlayerActionMoveAllUnits",
                "PlayerActionMoveUnitEnd",
                "PlayerActionSelect",
                "PlayerActionSelectUnits",
                "UnitHoldEntity",
                "UnitIsHold",
                "UnitMultiselectGroup",
            ]
        ),
        (
            "actions of triggers that the workshop offers for maps of one's own",
            ["CurrentIdleData", "InputMaskPriority", "IsDoomed", "IsGamePaused", "PlayerBuildRestrictions", "RestartBattle", "UIStateInteractableData"]
        ),
        ("on players' cards, and not on those of bots", ["NameLocalized", "SkinId", "UnitStrength"]),
        ("ways over grids, a part of the framework that this game's ground doesn't need", ["AstarPath", "PathFlowField"]),
        (
            "names without a rule, kept for the order of types that peers share",
            [
                "AggressiveAI",
                "EffectOnStop",
                "SkinIcon",
                "UnitBlueprint",
                "UnitCanCatchFlags",
                "UnitDestroyTrigger",
                "UnitGhost",
                "UnitGroup",
                "UnitHasAttackView",
                "UnitHasMoveToTargetView",
                "UnitHasMoveView",
                "UnitPathIndex",
                "UnitSkillDescription",
                "UnitTypeDestroyed",
                "UnitViewSourceUI",
            ]
        ),
    ];

    /// <summary>False when there are some without a reason.</summary>
    public static bool Tell(IReadOnlyCollection<string> names)
    {
        foreach (var (reason, known) in reasons)
            Write(reason, names.Intersect(known));
        string[] others = [.. names.Except(reasons.SelectMany(static one => one.names))];
        Write("WITHOUT A REASON", others);
        return others.Length == 0;

        static void Write(string reason, IEnumerable<string> those)
        {
            if (those.Any())
                Console.WriteLine($"no match had {string.Join(", ", those.Order())}: {reason}");
        }
    }
}
