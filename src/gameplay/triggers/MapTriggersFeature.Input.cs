namespace Orrery.Gameplay;

// Pointer events are only sent on maps whose triggers need them, since they cause far more traffic than all commands together.
public sealed partial class MapTriggersFeature
{
    static readonly InputEventType[] pointerEvents =
    [
        InputEventType.PointerClick,
        InputEventType.PointerDoubleClick,
        InputEventType.PointerUp,
        InputEventType.PointerDown,
        InputEventType.PointerDragBegin,
        InputEventType.PointerDragMove,
        InputEventType.PointerDragEnd,
    ];

    /// <summary>Whether a trigger checks if the player uses a screen.</summary>
    internal bool asksForInterface { get; private set; }

    /// <summary>Determines which input the triggers of the new map need.</summary>
    internal void ListenToInput()
    {
        var conditions = list.SelectMany(static entity => entity.Read<TriggerData>().trigger.GetAllConditions()).ToArray();
        asksForInterface = conditions.OfType<Conditions.UIInteracted>().Any();
        var kinds = conditions.OfType<Conditions.InputAction>().Select(static condition => condition.inputAction).ToHashSet();
        world.GetFeature<InputFeature>()!.ecsInputFeature.sentEvents = kinds.Contains(InputEventType.Any)
            ? pointerEvents
            : [.. pointerEvents.Where(kinds.Contains)];
    }
}

/// <summary>Sends each press on a screen, even if there is no tick in that frame.</summary>
public sealed class SendInterfaceInputSystem : SystemBase, IUpdate
{
    public void Update(in float deltaTime)
    {
        var input = Engine.current.input;
        if (
            !(input.uiTookPress || input.uiTookRelease)
            || !GetFeature<MapTriggersFeature>().asksForInterface
            || BattleHost.isReplay
            || !world.GetState<OrreryState>().IsMatchWithBot()
        )
            return;
        if (input.uiTookPress)
            GetFeature<InputFeature>().UseInterface(isPress: true);
        if (input.uiTookRelease)
            GetFeature<InputFeature>().UseInterface(isPress: false);
    }
}
