namespace Orrery.Gameplay;

/// <summary>Moves the mark of an attack order with its target.</summary>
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
