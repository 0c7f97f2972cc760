namespace Orrery.Gameplay;

public static class PerksUtils
{
    /// <summary>Returns the perks that a tester has chosen for the unit, or those of the card. Only for local battles.</summary>
    public static StackArray10<int> MockPerks(in Entity entity, in StackArray10<int> perks) => MockPerks(entity.Read<UnitTypeComponent>().unitType, in perks);

    /// <inheritdoc cref="MockPerks(in Entity, in StackArray10{int})"/>
    public static StackArray10<int> MockPerks(UnitType unitType, in StackArray10<int> perks)
    {
        if (PerksDebugLocalData.GetPerks(unitType.id) is not { } chosen)
            return perks;
        var mocked = new StackArray10<int>();
        foreach (int perk in chosen.Order())
        {
            int next = mocked.Length;
            mocked[next] = perk;
            mocked.Resize(next + 1);
        }
        return mocked;
    }

    /// <summary>Whether both types are the same unit, regardless of rarity.</summary>
    public static bool IsUnitTypeFits(UnitType type1, UnitType type2) => type1.id % 1000 == type2.id % 1000;
}
