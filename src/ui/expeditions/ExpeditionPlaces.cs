using Cindermoor.Interop;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>An expedition's place and rarity.</summary>
static class ExpeditionPlaces
{
    /// <summary>Unknown expeditions get the first place.</summary>
    public static ExpeditionsConfig.ExpeditionConfig LocationOf(Expedition? expedition) =>
        ExpeditionsConfig.instance.GetExpeditionLocationConfig(Metagame.expeditions.GetExpeditionConfig(expedition?.IdConfig ?? 0)?.LocationId ?? 1);

    public static Rarity RarityOf(Expedition? expedition) => Metagame.expeditions.GetExpeditionConfig(expedition?.IdConfig ?? 0)?.Rarity ?? Rarity.Common;
}
