namespace Orrery.Gameplay;

public struct ElixirActionModifyHealEfficiencyUnits : IStructComponent
{
    public float healEfficiencyMultiplier;
}

public sealed class ElixirModifyHealEfficiencyUnitsSystem : ElixirTickSystem<ElixirActionModifyHealEfficiencyUnits>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyHealEfficiencyUnits action)
    {
        float known = trigger.Has<PlayerHealEfficiencyUnits>() ? trigger.Read<PlayerHealEfficiencyUnits>().healMultiplier : 1f;
        trigger.Set(new PlayerHealEfficiencyUnits { healMultiplier = known * action.healEfficiencyMultiplier });
    }
}
