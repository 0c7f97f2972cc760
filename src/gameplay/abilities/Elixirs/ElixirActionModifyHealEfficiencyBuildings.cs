namespace Orrery.Gameplay;

public struct ElixirActionModifyHealEfficiencyBuildings : IStructComponent
{
    public float healEfficiencyMultiplier;
}

public sealed class ElixirModifyHealEfficiencyBuildingsSystem : ElixirTickSystem<ElixirActionModifyHealEfficiencyBuildings>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyHealEfficiencyBuildings action)
    {
        float known = trigger.Has<PlayerHealEfficiencyBuildings>() ? trigger.Read<PlayerHealEfficiencyBuildings>().healMultiplier : 1f;
        trigger.Set(new PlayerHealEfficiencyBuildings { healMultiplier = known * action.healEfficiencyMultiplier });
    }
}
