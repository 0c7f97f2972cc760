namespace Orrery.Gameplay.Conditions;

/// <summary>For triggers that run once, at the start.</summary>
public sealed class Always : ICondition
{
    public int priority => 1;
    public string caption => "Always";

    public bool HasUI() => false;

    public string GetText(MapData mapData) => "Always true condition";

    public ConditionResult Execute(in ConditionContext context) => ConditionResult.Success;
}
