namespace Orrery.Gameplay.Actions;

/// <summary>Ends all locks that wait until the player uses a certain control.</summary>
public sealed class UnlockUI : IAction
{
    public string caption => "Unlock UI";

    public bool HasUI() => false;

    public string GetText(MapData mapData) => "Unlock any locked UI";

    public ActionType Execute(in ConditionContext context)
    {
        BattleHost.current?.UnlockScreens();
        return ActionType.MoveNext;
    }
}
