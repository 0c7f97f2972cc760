namespace Orrery.Gameplay;

/// <summary>The single damage entry that was chosen for a shot. Its bullet deals exactly <see cref="damageTo"/>.</summary>
public struct UnitSingleDamage : IStructComponent
{
    public UnitGroupType groupType;
    public int type;
    public float attackChance;
    public float damageFrom;
    public float damageTo;

    public UnitSingleDamage(in UnitDamageRuntime.Item item)
    {
        groupType = item.groupType;
        type = item.type;
        attackChance = item.attackChance;
        damageFrom = item.damageFrom;
        damageTo = item.damageTo;
    }
}
