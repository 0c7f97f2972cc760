namespace Orrery.Gameplay;

/// <summary>Shown over a unit after each activation.</summary>
public struct PerkStatusOnCondition : IComponentStatic
{
    public PerkStatusTarget perkStatusTarget;

    /// <summary>Seconds; 0 for as long as the unit lives.</summary>
    public float duration;

    /// <summary>A further activation restarts the same status.</summary>
    public bool replace;

    /// <summary>Name of a vector icon.</summary>
    public string icon;
}

/// <summary>Whose perk it is, or the other one.</summary>
public enum PerkStatusTarget
{
    Owner,
    Target,
}
