namespace Orrery.Gameplay.Common.Utils;

public static class SkinUtils
{
    /// <summary>No build replaces skins.</summary>
    public static bool TryGetDevUnitSkin(int unitId, out int unitSkin)
    {
        unitSkin = 0;
        return false;
    }
}
