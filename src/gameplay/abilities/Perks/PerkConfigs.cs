using Loam.ECS;

namespace Orrery.Gameplay;

// What perks are written with. None of it is stored on entities.

/// <summary>By which cards name the perk.</summary>
public struct PerkId : IComponentStatic
{
    public int perkId;
}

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

/// <summary>What an activation does.</summary>
public struct PerkActivateConfigs : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}

/// <summary>What an activation changes on whatever has caused it: a bullet, a hit, a unit.</summary>
public struct PerkSourceConfigsOverride : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        /// <summary>Only for these units, whatever their rarity; empty for all.</summary>
        public int[] appliesToUnitTypes;
        public DataConfig? config;
    }
}

/// <summary>Further perks that come with this one.</summary>
public struct ChildrenPerks : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}

/// <summary>The perk changes the card itself, once, when its player joins.</summary>
public struct PerkActivateOnPlayerCreate : IComponentStatic;

public struct PerkCardCountChange : IComponentStatic
{
    public int cardsAddition;
}

public struct PerkCardCostChange : IComponentStatic
{
    /// <summary>The cost is rounded up.</summary>
    public float cardCostMultiplier;
}

/// <summary>Factory and card rest for another time after a call.</summary>
public struct ModifyBuildingCooldownAfterBuild : IComponentStatic
{
    public Item[] modifiers;

    public struct Item
    {
        /// <summary>Row of the deck, from 1.</summary>
        public int tier;
        public float cooldownMultiplier;
    }
}

/// <summary>Shown over the unit as long as it lives.</summary>
public struct PerkStatusOnSpawn : IComponentStatic
{
    /// <summary>Name of a vector icon.</summary>
    public string icon;
}

/// <summary>Shown over a unit after each activation.</summary>
public struct PerkStatusOnCondition : IComponentStatic
{
    public PerkStatusTarget perkStatusTarget;

    /// <summary>Seconds; 0 for as long as the unit lives.</summary>
    public float duration;

    /// <summary>A further activation starts the same sign anew.</summary>
    public bool replace;

    /// <summary>Name of a vector icon.</summary>
    public string icon;
}

/// <summary>An effect on a unit at each activation.</summary>
public struct PerkVisualOnCondition : IComponentStatic
{
    public PerkStatusTarget perkStatusTarget;

    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;
    public AdditionalConditionCase additionalCase;
    public float additionalCaseValue;
}

/// <summary>Whose perk it is, or the other one.</summary>
public enum PerkStatusTarget
{
    Owner,
    Target,
}

public enum AdditionalConditionCase
{
    None,
    ArmorGreaterThan,
}
