namespace Orrery.Gameplay;

/// <summary>A perk with all its rarities.</summary>
public sealed class PerkKind : ConfigAsset
{
    /// <summary>Name of a vector icon.</summary>
    public string icon = "";

    public TextRef? title;

    /// <summary>The components that all rarities of the perk have, such as its conditions and effects.</summary>
    public IComponentBase[] set = [];

    public Rarity[] rarities = [];

    /// <summary>One perk for each rarity.</summary>
    [NotAuthored]
    public DataConfig[] perks { get; private set; } = [];

    protected override void OnLoaded()
    {
        base.OnLoaded();
        perks = Array.ConvertAll(rarities, Make);
    }

    DataConfig Make(Rarity rarity)
    {
        var components = new List<IComponentBase>
        {
            new PerkId { perkId = rarity.perkId },
            new PerkData
            {
                icon = icon,
                name = title,
                perkType = rarity.perkType,
                description = rarity.description,
            },
        };
        components.AddRange(set);
        components.AddRange(rarity.set);
        NameChildren(components, rarity);
        if (rarity.actions.Length > 0)
            components.Add(new PerkActivateConfigs { configs = [new() { config = Adopt(rarity.actions, $"{rarity.perkType} actions") }] });
        return Adopt([.. components], rarity.perkType.ToString());
    }

    void NameChildren(List<IComponentBase> components, Rarity rarity)
    {
        for (int i = 0; i < components.Count; i++)
            if (components[i] is ChildrenPerks children)
                components[i] = new ChildrenPerks
                {
                    configs =
                    [
                        .. children.configs.Select(
                            (item, n) =>
                                new ChildrenPerks.Item
                                {
                                    config = Adopt([new PerkId { perkId = rarity.perkId }, .. item.config!.set], $"{rarity.perkType} child {n + 1}"),
                                }
                        ),
                    ],
                };
    }

    DataConfig Adopt(IComponentBase[] components, string partName)
    {
        var config = new DataConfig { set = components };
        Adopt(config, partName);
        return config;
    }

    public sealed class Rarity
    {
        public int perkId;
        public PerkType perkType;
        public TextRef? description;

        /// <summary>The components that the perk only has in this rarity.</summary>
        public IComponentBase[] set = [];

        /// <summary>The actions of each activation.</summary>
        public IComponentBase[] actions = [];
    }
}
