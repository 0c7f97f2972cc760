using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>A perk's icon, colour and texts.</summary>
public sealed record PerkLook(string icon, Color color, TextRef? name, TextRef? description)
{
    /// <summary>Null for an unknown perk.</summary>
    public static PerkLook? Find(int perkId)
    {
        if (!FeaturesLocator.Get<UnitPerksFeature>().TryGetPerkConfig(perkId, out var config))
            return null;
        var perk = config.Read<PerkData>();
        return new PerkLook(perk.icon ?? "", ColorOf(perk.perkType), perk.name, perk.description);
    }

    /// <summary>As for cards of this rarity.</summary>
    public static Color ColorOf(PerkType type) =>
        Theme.Rarity[
            type switch
            {
                PerkType.Common => 1,
                PerkType.Uncommon => 2,
                _ => 3,
            }
        ];
}
