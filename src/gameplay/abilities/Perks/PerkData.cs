namespace Orrery.Gameplay;

public struct PerkData : IComponentStatic
{
    /// <summary>Name of a vector icon.</summary>
    public string icon;
    public PerkType perkType;
    public TextRef? name;

    /// <summary>The perk's effect in one sentence.</summary>
    public TextRef? description;
}

/// <summary>The perk's rarity. The values match those of cards, so the middle one comes last.</summary>
public enum PerkType
{
    Common,
    Rare,
    Uncommon,
}
