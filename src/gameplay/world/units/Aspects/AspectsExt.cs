namespace Orrery.Gameplay;

/// <summary>The aspects of the current battle. They contain no addresses, so they stay valid after a rollback.</summary>
public static class AspectsExt
{
    public static readonly UnitAspect unitAspect;
    public static readonly UnitAspectRO unitAspectRO;

    public static UnitInfo GetUnit(this in Entity entity) => new(entity);

    public static UnitInfoRO GetUnitRO(this in Entity entity) => new(entity);
}
