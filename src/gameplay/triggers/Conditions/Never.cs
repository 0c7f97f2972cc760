namespace Orrery.Gameplay.Conditions;

public sealed class Never : ICondition
{
    public int priority => 1;
    public string caption => "Never";

    public bool HasUI() => false;

    public string GetText(MapData mapData) => "Use this for test purposes to block the whole trigger";

    public ConditionResult Execute(in ConditionContext context) => ConditionResult.Failed;
}
