using Orrery.Map.Triggers;
using Actions = Orrery.Map.Triggers.Actions;
using Conditions = Orrery.Map.Triggers.Conditions;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics;

// The one table of what triggers can ask and do. Map files may name these kinds and no others; the workshop lists them in this order.
public sealed partial class MapTriggersFeature
{
    /// <summary>New objects with empty fields.</summary>
    public static ICondition[] GetConditions() =>
    [
        new Conditions.Never(),
        new Conditions.Always(),
        new Conditions.Bring(),
        new Conditions.GameTime(),
    ];

    /// <inheritdoc cref="GetConditions"/>
    public static IAction[] GetActions() =>
    [
        new Actions.Victory(),
        new Actions.Defeat(),
        new Actions.Damage(),
        new Actions.SetGameTime(),
        new Actions.StartGameTimeout(),
        new Actions.PreserveTrigger(),
        new Actions.PrintMessage(),
        new Actions.ClearMessage(),
        new Actions.SetUIState(),
    ];

    /// <summary>Lets files name the kinds.</summary>
    public static void RegisterKinds(AssetTypes types)
    {
        foreach (var condition in GetConditions())
            types.Add(condition.GetType());
        foreach (var action in GetActions())
            types.Add(action.GetType());
    }
}
