namespace Orrery.Gameplay;

/// <summary>The unit was dashing or teleporting when its group was called away, and follows afterwards.</summary>
public struct LateRetreat : IStructComponent
{
    public float3 position;
}

public sealed class FollowLateRetreatSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-FollowLateRetreatSystem").With<LateRetreat>().With<IsActiveForPlayerCommands>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime)
    {
        var position = unit.Read<LateRetreat>().position;
        // The way to the enemy may have become longer than a dash, so that the unit walks again.
        unit.Remove<UnitDashSkillActive>();
        unit.Remove<ManualAttackTarget>();
        unit.Remove<AttackTargets>();
        OrderUtils.Send(in unit, OrderType.MoveToPoint, position, Entity.Empty);
    }
}
