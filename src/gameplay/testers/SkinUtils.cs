namespace Orrery.Gameplay;

public static class SkinUtils
{
    /// <summary>Returns the skin that a tester has chosen for the unit, regardless of rarity. Only for local battles.</summary>
    public static bool TryGetDevUnitSkin(int unitId, out int unitSkin) => SkinsDebugLocalData.GetSkins().TryGetValue(unitId % 1000, out unitSkin);
}
