namespace Orrery.Gameplay;

public struct ElixirActionModifyBuildingBuildTime : IStructComponent
{
    public ElixirBuildingBuildType buildType;
    public float buildTimeMultiplier;
}

[Flags]
public enum ElixirBuildingBuildType : byte
{
    None,
    Build,
    Upgrade,
}

public sealed class ElixirModifyBuildingBuildTimeSystem : ElixirTickSystem<ElixirActionModifyBuildingBuildTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyBuildingBuildTime action)
    {
        if (!trigger.Has<BuildingUpgradeInProgress>())
            return;
        ref var work = ref trigger.Get<BuildingUpgradeInProgress>();
        if ((action.buildType & (work.isUpgrade ? ElixirBuildingBuildType.Upgrade : ElixirBuildingBuildType.Build)) == 0)
            return;
        work.time *= action.buildTimeMultiplier;
        work.timer *= action.buildTimeMultiplier;
    }
}
