namespace Orrery.Gameplay;

/// <summary>An icon that is shown over a unit after each activation.</summary>
public struct PerkStatusOnCondition : IComponentStatic
{
    public PerkStatusTarget perkStatusTarget;

    /// <summary>Seconds; 0 for as long as the unit lives.</summary>
    public float duration;

    /// <summary>Whether another activation restarts the status instead of adding a second one.</summary>
    public bool replace;

    /// <summary>Name of a vector icon.</summary>
    public string icon;
}

/// <summary>The unit with the perk, or the other unit.</summary>
public enum PerkStatusTarget
{
    Owner,
    Target,
}
