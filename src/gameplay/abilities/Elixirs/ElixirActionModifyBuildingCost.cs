namespace Orrery.Gameplay;

public struct ElixirActionModifyBuildingCost : IStructComponent
{
    /// <summary>Negative values make buildings cheaper.</summary>
    public int costAddition;
}

public sealed class ElixirModifyBuildingCostSystem : ElixirTickSystem<ElixirActionModifyBuildingCost>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyBuildingCost action) =>
        trigger.Get<ManaBuildingCostAdditional>().costAdditional += action.costAddition;
}
