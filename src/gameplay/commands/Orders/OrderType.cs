namespace Orrery.Common;

public enum OrderType { MoveToPoint, AttackToPoint }
