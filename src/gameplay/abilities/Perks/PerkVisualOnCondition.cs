namespace Orrery.Gameplay;

/// <summary>An effect that is shown on a unit at each activation.</summary>
public struct PerkVisualOnCondition : IComponentStatic
{
    public PerkStatusTarget perkStatusTarget;

    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;
    public AdditionalConditionCase additionalCase;
    public float additionalCaseValue;
}

public enum AdditionalConditionCase
{
    None,
    ArmorGreaterThan,
}
