namespace Orrery.Gameplay;

public enum OrderCondition
{
    Any,
    MoveToPoint,
    AttackToPoint,
    LockToTarget,
}

public static class OrderExt
{
    public static bool IsValid(in OrderData order, OrderCondition condition) =>
        condition switch
        {
            OrderCondition.Any => true,
            OrderCondition.MoveToPoint => order.orderType == OrderType.MoveToPoint,
            OrderCondition.AttackToPoint => order.orderType == OrderType.AttackToPoint,
            OrderCondition.LockToTarget => order.manualTarget.IsAlive(),
            _ => false,
        };
}
