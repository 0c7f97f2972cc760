namespace Orrery.Gameplay;

/// <summary>The aspects of the running battle. They keep no addresses, so a rollback needs no word to them.</summary>
public static class AspectsExt
{
    public static readonly UnitAspect unitAspect;
    public static readonly UnitAspectRO unitAspectRO;

    public static UnitInfo GetUnit(this in Entity entity) => new(entity);

    public static UnitInfoRO GetUnitRO(this in Entity entity) => new(entity);
}
