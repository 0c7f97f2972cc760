using Hollin;
using Hollin.Screens;
using Cindermoor.Interop;
using Orrery.Configs;

namespace Orrery.UI;

/// <summary>How a perk looks and what it is called.</summary>
public sealed record PerkLook(string icon, Color color, TextRef name, TextRef description)
{
    static readonly (string icon, string key)[] kinds = [("", ""), ("ShieldHalfFull", "ThickShell"), ("LightningBolt", "LuckyClaw"), ("Water", "SmallAppetite")];

    /// <summary>Nothing for an unknown perk.</summary>
    public static PerkLook? Find(int perkId)
    {
        if (ServerConfigs.units?.UnitPerks.FirstOrDefault(row => row.PerkId == perkId) is not { } perk || perk.PerkTypeId >= kinds.Length)
            return null;
        var (icon, key) = kinds[perk.PerkTypeId];
        return new PerkLook(icon, Theme.Rarity[(int)perk.Rarity], new TextRef($"Perk.{key}"), new TextRef($"Perk.{key}.{perk.Rarity}"));
    }
}
