namespace Orrery.Gameplay;

public static class SkinUtils
{
    /// <summary>The skin that a tester has chosen for the unit, whatever its rarity. Only for battles that are made up on this machine.</summary>
    public static bool TryGetDevUnitSkin(int unitId, out int unitSkin) => SkinsDebugLocalData.GetSkins().TryGetValue(unitId % 1000, out unitSkin);
}
