namespace Orrery.Gameplay;

public struct PerkData : IComponentStatic
{
    /// <summary>Name of a vector icon.</summary>
    public string icon;
    public PerkType perkType;
    public TextRef? name;

    /// <summary>What it does, in one sentence.</summary>
    public TextRef? description;
}

/// <summary>How rare it is. Numbered as cards have them: the middle one comes last.</summary>
public enum PerkType
{
    Common,
    Rare,
    Uncommon,
}
