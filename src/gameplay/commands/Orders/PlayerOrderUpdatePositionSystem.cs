namespace Orrery.Gameplay;

/// <summary>The order's mark stays on the enemy that it is about.</summary>
public sealed class PlayerOrderUpdatePositionSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PlayerOrderUpdatePositionSystem").With<IsOrder>().Push();

    public void AdvanceTick(in Entity order, in float deltaTime)
    {
        var target = order.Read<OrderData>().manualTarget;
        if (!target.IsAlive())
            return;
        var position = target.GetPosition();
        order.SetPosition(position);
        order.Get<OrderData>().targetPos = position;
    }
}
