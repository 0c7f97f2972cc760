using Cindermoor.Interop;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Where an expedition leads, and how rare that is.</summary>
static class ExpeditionPlaces
{
    /// <summary>The first place stands for one without a look.</summary>
    public static ExpeditionsConfig.ExpeditionConfig LocationOf(Expedition? expedition) =>
        ExpeditionsConfig.instance.GetExpeditionLocationConfig(Metagame.expeditions.GetExpeditionConfig(expedition?.IdConfig ?? 0)?.LocationId ?? 1);

    public static Rarity RarityOf(Expedition? expedition) => Metagame.expeditions.GetExpeditionConfig(expedition?.IdConfig ?? 0)?.Rarity ?? Rarity.Common;
}
